#include "module/hall2/script/component/ItemCell.h"

#include <algorithm>
#include <set>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/draw/Label.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Control.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/TopicData.h"

namespace {

constexpr int kLevelGift = 123456789;                    // the backpack lists it, no table has it
constexpr int kCannon = 4, kTopicCoin = 13, kWing = 16;  // kinds of items

// What a player sees of it; one that no table has is logged the first time.
const Value& shownItem(int growId) {
  static std::set<int> missing;
  const Value& item = data().csv.getItem(growId);
  if (item.isNull() && growId && growId != kLevelGift && missing.insert(growId).second)
    logWarn("item_config.json has no item %d", growId);
  return item;
}

// Layouts call the same thing by different names. "" when the row has none of them.
std::string_view firstOf(const Row& row, std::initializer_list<std::string_view> names) {
  for (const std::string_view name : names)
    if (!row.all(name).empty()) return name;
  return "";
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

// Words in a cell that was made smaller are no smaller for that than can be read.
void write(const Row& row, std::string_view label, const std::string& words) {
  constexpr float kReadable = 16;
  const float scale = row.node.getScaleY();
  for (Node* const node : row.all(label))
    if (auto* text = dynamic_cast<Label*>(node); text && scale > 0)
      text->setFontSize(std::max(text->getFontSize(), kReadable / scale));
  row.setText(label, words, row.node.getContentSize().width);
}

}  // namespace

std::string itemIcon(int growId) {
  if (growId == kLevelGift) return "Items/123456789.png";
  if (growId >= Grow::East_card && growId <= Grow::Hu_card)
    return textf("kelpora/res/img/kelpora/popup/seaMonsterCave/paimian_%d.png", growId);
  const Value& row = shownItem(growId);
  if (row["type2"] == kTopicCoin) return textf("Items/61001_%d.png", data().topics.getCoinSkin());
  const std::string picture = row["res"].toText();
  if (picture.empty()) return "";
  return (row["type2"] == kWing ? "Items/wingItem/" : "Items/") + picture;
}

std::string itemName(int growId) { return shownItem(growId)["name"].toText(); }

std::string itemAmount(int growId, int64_t count, const AmountStyle& style) {
  constexpr int64_t kDay = 86400, kForEver = -9;
  const auto& csv = data().csv;
  if (!csv.checkItemIsTimeProp(growId)) return "x" + amountText(count, style);
  if (count == kForEver) return "永久";
  if (csv.checkItemIsTimeSkill(growId)) return std::to_string(count) + "天";
  return count > 0 && count < kDay ? timeText(count, TimeStyle::Rough)
                                   : std::to_string(count / kDay) + "天";
}

std::string itemText(int growId, int64_t count, const AmountStyle& style) {
  const std::string name = itemName(growId), amount = itemAmount(growId, count, style);
  if (name.empty() || !data().csv.checkItemIsTimeProp(growId)) return name + amount;
  return name + "(" + amount + ")";
}

void showItemView(int growId) {
  const int type = int(data().csv.getItem(growId)["type2"].toInt());
  hall().open("showItemView",
              {{"itemId", growId}, {"mode", type == kCannon || type == kWing ? type : 0}});
}

Value withoutTap(Value item) {
  item.set("img", itemIcon(int(item["growId"].toInt())));
  return item;
}

void showItemIcon(Sprite& icon, int growId) {
  showPicture(icon, itemIcon(growId));
  onTap(icon, [growId] {
    playCue(Cue::Open);
    showItemView(growId);
  });
}

void ItemFill::operator()(const Row& row, const Value& item, const AmountStyle& count) const {
  const int id = int(item["growId"].toInt());
  if (const auto name = firstOf(row, {"Image_icon", "Image_item"}); !name.empty()) {
    auto& icon = row.part<Sprite>(name);
    if (item.has("img"))
      showPicture(icon, item["img"].toText());
    else
      showItemIcon(icon, id);
  }
  if (const auto name = firstOf(row, {"Text_name"}); !name.empty()) write(row, name, itemName(id));
  if (const auto name = firstOf(row, {"Text_count", "Text_num", "Text_value"}); !name.empty())
    write(row, name, itemAmount(id, item["value"].toInt(), count));
}
