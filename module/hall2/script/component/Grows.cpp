/*
 * Writes an item's displayed count into a label at once, and again whenever the player data
 * reports a change of that item.
 */
#include "module/hall2/script/component/Grows.h"

#include "engine/node/Label.h"
#include "module/hall2/script/data/Data.h"

std::string fullCountText(int64_t count) { return std::to_string(count); }

void bindCount(Label& label, int growId, std::function<std::string(int64_t)> format) {
  // Holds the label by reference, so the label must outlive the connection.
  const auto updateText = [&label, growId, format = std::move(format)] {
    label.setText(format(data().player.displayedCount(growId)));
  };
  updateText();
  data().player.changed.disconnect(&label);  // the label may have shown another item
  data().player.changed.connect(&label, [growId, updateText](int changedId) {
    if (changedId == growId) updateText();
  });
}
