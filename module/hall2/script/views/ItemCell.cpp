/*
 * Turns an item's id and amount into what a cell shows, with the picture, name and kind looked up
 * in the csv item table. fillItem prefers a picture that comes with the item and skips the
 * children a cell does not have. itemPicture and itemCount also work without a cell.
 */
#include "module/hall2/script/views/ItemCell.h"

#include <algorithm>

#include "engine/draw/Label.h"
#include "engine/draw/Sprite.h"
#include "module/hall2/script/data/Data.h"

namespace {

void write(Node& cell, const char* name, const std::string& text) {
  Node* label = cell.findChild(name);
  if (!label) return;
  auto& written = dynamic_cast<Label&>(*label);
  written.setText(text);
  const float room = cell.getContentSize().width, width = written.getContentSize().width;
  // Squeezes text that is wider than the cell: 150 in a cell of 100 gets 2/3. Shorter text goes
  // back to 1, and the inner max keeps an empty label from dividing by zero.
  written.setScaleX(std::min(1.f, room / std::max(width, 1.f)));
}

}  // namespace

void fillItem(Node& cell, const Value& item) {
  const int64_t id = item["growId"].toInt();
  const std::string picture = item.has("img") ? item["img"].toText() : itemPicture(id);
  if (auto* icon = dynamic_cast<Sprite*>(cell.findChild("Image_icon")); icon && !picture.empty()) {
    icon->setPicture(picture);
    // As large as it was drawn, unless the cell is smaller.
    const Size size = icon->getContentSize(), room = cell.getContentSize();
    icon->setScale(
        std::min({0.9f, 0.8f * room.width / size.width, 0.8f * room.width / size.height}));
  }
  write(cell, "Text_name", data().csv.getItem(int(id))["name"].toText());
  write(cell, "Text_count", itemCount(id, item["value"].toInt()));
}

std::string itemPicture(int64_t growId) {
  const std::string picture = data().csv.getItem(int(growId))["res"].toText();
  return picture.empty() ? "" : "Items/" + picture;
}

std::string itemCount(int64_t growId, int64_t count) {
  const Value& row = data().csv.getItem(int(growId));
  const bool lastsATime = row["type"].toInt() == 5, isSkill = row["type2"].toInt() == 3;
  if (!lastsATime) return "x" + std::to_string(count);
  if (count == -9) return "永久";
  // For a skill the count is in days already, otherwise in seconds: 259200 / 86400 gives 3天. A
  // part of a day is dropped.
  return std::to_string(isSkill ? count : count / 86400) + "天";
}
