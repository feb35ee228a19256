#include "module/hall2/script/component/ItemCell.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Control.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/Amounts.h"

namespace {

constexpr int kLevelGift = 123456789;                    // the backpack lists it, no table has it
constexpr int kCannon = 4, kTopicCoin = 13, kWing = 16;  // kinds of items

// Layouts call the same thing by different names. "" when the cell has none of them.
std::string_view firstOf(const Node& cell, std::initializer_list<std::string_view> names) {
  for (const std::string_view name : names)
    if (cell.findChild(name)) return name;
  return "";
}

void write(Node& cell, std::string_view label, const std::string& text) {
  if (!label.empty()) Parts(cell).setText(label, text, cell.getContentSize().width);
}

// Within the size of the icon, unless that follows its picture.
void showPicture(Sprite& icon, const std::string& picture) {
  if (picture.empty()) return;
  const Size room = icon.getContentSize();
  const bool mayFollow = !icon.getPicture() || icon.getPicture()->size == room;
  icon.setPicture(picture);
  const Size own = icon.getPicture()->size;
  if (room.empty() || (mayFollow && icon.getContentSize() == own)) return;
  const float scale = std::min(room.width / own.width, room.height / own.height);
  icon.setScale(own.width * scale / room.width, own.height * scale / room.height);
}

}  // namespace

std::string itemIcon(int growId) {
  if (growId == kLevelGift) return "Items/123456789.png";
  const Value& row = data().csv.getItem(growId);
  if (row["type2"] == kTopicCoin) return textf("Items/61001_%d.png", data().topics.getCoinSkin());
  const std::string picture = row["res"].toText();
  if (picture.empty()) return "";
  return (row["type2"] == kWing ? "Items/wingItem/" : "Items/") + picture;
}

std::string itemAmount(int growId, int64_t count, bool free) {
  constexpr int64_t kDay = 86400, kForEver = -9;
  const auto& csv = data().csv;
  if (!csv.checkItemIsTimeProp(growId)) return "x" + amountText(count, kAward);
  if (count == kForEver) return "永久";
  if (!csv.checkItemIsTimeSkill(growId)) return std::to_string(count / kDay) + "天";
  if (free && count <= 1) return "当天免费";
  return std::to_string(count) + (free ? "天免费" : "天");
}

std::string itemText(int growId, int64_t count, bool free) {
  const std::string name = data().csv.getItem(growId)["name"].toText(),
                    amount = itemAmount(growId, count, free);
  if (name.empty() || !data().csv.checkItemIsTimeProp(growId)) return name + amount;
  return name + "(" + amount + ")";
}

void showItemView(int growId) {
  const int type = int(data().csv.getItem(growId)["type2"].toInt());
  hall().open("showItemView",
              {{"itemId", growId}, {"mode", type == kCannon || type == kWing ? type : 0}});
}

void showItemIcon(Sprite& icon, int growId) {
  showPicture(icon, itemIcon(growId));
  onTap(icon, [growId] {
    playCue(Cue::Open);
    showItemView(growId);
  });
}

void showItem(Node& cell, const Value& item) {
  const int id = int(item["growId"].toInt());
  if (const auto name = firstOf(cell, {"Image_icon", "Image_item"}); !name.empty()) {
    auto& icon = cell.child<Sprite>(name);
    if (item.has("img"))
      showPicture(icon, item["img"].toText());
    else
      showItemIcon(icon, id);
  }
  write(cell, firstOf(cell, {"Text_name"}), data().csv.getItem(id)["name"].toText());
  write(cell, firstOf(cell, {"Text_count", "Text_num", "Text_value"}),
        itemAmount(id, item["value"].toInt()));
}
