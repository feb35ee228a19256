#include "module/kelpora/script/zones/nvwa/Beads.h"

#include <numeric>

#include "module/kelpora/script/popup/PopupManager.h"

namespace {

void showSpent(Room&, const Value& reply) {
  ViewBase* window = findPopup("popupNvWaSecretSea");
  if (!window || resultCode(reply) != 0) return;
  const Parts parts(static_cast<Node&>(*window));
  const auto panels = parts.all("Panel_beads"), templates = parts.all("Panel_beads/Panel_spent");
  if (panels.empty() || templates.empty()) return;
  Node* const beadsPanel = panels[0];
  const auto [width, height] = beadsPanel->getContentSize();
  for (const Value& item : mergeItems(itemsOf(reply["consumeGrowId"], reply["consumeGrowValue"]))) {
    const auto bead = std::ranges::find(kBeads, int(item["growId"].toInt()));
    if (bead == kBeads.end()) continue;
    Node& label = beadsPanel->addChild(templates[0]->clone(), 1, "spent");
    const Row row(label, size_t(bead - kBeads.begin()));
    row.setPicture("Image_icon", itemIcon(*bead));
    row.setText("Text_count", "-" + item["value"].toText());
    label.setPosition({width / kBeads.size() * (float(row.index) + 0.5f), height});
    label.setVisible(true);
    label.runAction(sequence(spawn(moveBy(0.5, {0, 25}), fadeOut(0.5)), removeSelf()));
  }
}

const bool handlers = Room::addHandlers({{"spirit_power_award", showSpent},
                                         {"nuwa_wish_award", showSpent},
                                         {"nuwa_spirit_compound", showSpent},
                                         {"nuwa_spirit_exchange", showSpent}});

}  // namespace

Value beadIds(size_t kinds) {
  Value ids = Value::list();
  for (size_t i = 0; i < kinds; ++i) ids.push(kBeads[i]);
  return ids;
}

std::array<int64_t, kSmallBeadKinds> smallBeads() {
  std::array<int64_t, kSmallBeadKinds> counts;
  for (size_t i = 0; i < kSmallBeadKinds; ++i) counts[i] = data().player.grow(kBeads[i]);
  return counts;
}

int64_t smallBeadCount() {
  const auto counts = smallBeads();
  return std::accumulate(counts.begin(), counts.end(), int64_t());
}

void showBeads(const Parts& page) {
  page.fillPanel(
      "Panel_beads", "Panel_count", beadIds(),
      [](Row row, const Value& growId) {
        const int id = int(growId.toInt());
        row.setPicture("Image_icon", itemIcon(id));
        row.setText("Text_count", data().player.displayedCount(id), 60);
      },
      4);
}
