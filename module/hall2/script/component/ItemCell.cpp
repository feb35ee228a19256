#include "module/hall2/script/component/ItemCell.h"

#include <algorithm>
#include <set>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/node/Label.h"
#include "engine/node/Sprite.h"
#include "engine/ui/Control.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/TopicData.h"

namespace {

// The item's row. An item that is in no table is logged once.
const Value& itemRecord(int growId) {
  static std::set<int> loggedIds;
  const Value& item = data().csv.getItem(growId);
  if (item.isNull() && growId && growId != kLevelGiftId && loggedIds.insert(growId).second)
    logWarn("item_config.json has no item %d", growId);
  return item;
}

bool hasPart(const Row& row, std::string_view name) { return !row.findAll(name).empty(); }

// The frame's colour shows the kind of the item.
int frameNumber(int growId) {
  enum Frame { kBlue = 1, kViolet, kOrange, kGreen, kRed };
  switch (data().csv.getKind(growId)) {
    case ItemKind::Currency:
      return growId == Grow::GOLD ? kBlue : kViolet;
    case ItemKind::Skill:
      return kGreen;
    case ItemKind::Cannon:
    case ItemKind::Wing:
    case ItemKind::HeadFrame:
      return kOrange;
    case ItemKind::Parcel:
    case ItemKind::MoneyPacket:
      return kRed;
    default:
      return kViolet;
  }
}

// Fits the picture into the icon's size, unless the icon takes the size of its picture.
void showPicture(Sprite& icon, const std::string& picturePath) {
  if (picturePath.empty()) return;
  const Size iconSize = icon.getContentSize();
  const bool iconFollowsPictureSize = !icon.getPicture() || icon.getPicture()->size == iconSize;
  icon.setPicture(picturePath);
  const Size pictureSize = icon.getPicture()->size;
  if (iconSize.empty() || (iconFollowsPictureSize && icon.getContentSize() == pictureSize)) return;
  const float scale =
      std::min(iconSize.width / pictureSize.width, iconSize.height / pictureSize.height);
  icon.setScale(pictureSize.width * scale / iconSize.width,
                pictureSize.height * scale / iconSize.height);
}

// Shows the frame behind the icon. If the layout has no frame, adds one, unless the icon is too
// small. The added frame is a child of the icon, so that it is drawn over the cell's background. It
// is square even if the icon isn't.
void showFrame(const Row& row, int growId) {
  constexpr float kMinIconSize = 44, kFrameScale = 1.16f;
  Node* const icon = hasPart(row, "Image_icon") ? &row.part("Image_icon") : nullptr;
  const auto [width, height] = icon ? icon->getContentSize() : Size();
  if (icon && !hasPart(row, "Image_frame")) {
    if (width < kMinIconSize) return;
    icon->addChild(make<Sprite>(), -1, "Image_frame").setPosition(width / 2, height / 2);
  }
  for (Node* const frame : row.findAll("Image_frame")) {
    if (frame->getParent() == icon)
      frame->setContentSize(
          {width * kFrameScale / icon->getScaleX(), width * kFrameScale / icon->getScaleY()});
    if (auto* const frameSprite = dynamic_cast<Sprite*>(frame))
      frameSprite->setPicture(textf("public/item_frame%d.png", frameNumber(growId)));
  }
}

// Keeps the text readable if the cell is scaled down.
void keepReadable(const Row& row, std::string_view labelName) {
  constexpr float kMinFontSize = 18;
  const float scale = row.node.getScaleY();
  for (Node* const node : row.findAll(labelName))
    if (auto* label = dynamic_cast<Label*>(node); label && scale > 0)
      label->setFontSize(std::max(label->getFontSize(), kMinFontSize / scale));
}

void writeName(const Row& row, const std::string& name) {
  keepReadable(row, "Text_name");
  row.setText("Text_name", name, row.node.getContentSize().width);
}

// A long name may end in "…", but a count is always shown in full.
void writeCount(const Row& row, const std::string& countText) {
  keepReadable(row, "Text_count");
  row.setText("Text_count", countText);
  Node& label = row.part("Text_count");
  label.setScaleX(
      std::min(1.f, row.node.getContentSize().width / std::max(1.f, label.getContentSize().width)));
}

}  // namespace

std::string itemIconPath(int growId) {
  if (growId == kLevelGiftId) return "Items/123456789.png";
  if (growId >= Grow::East_card && growId <= Grow::Hu_card)
    return textf("kelpora/res/img/kelpora/popup/seaMonsterCave/paimian_%d.png", growId);
  const Value& item = itemRecord(growId);
  const ItemKind kind = data().csv.getKind(growId);
  if (kind == ItemKind::TopicCoin)
    return textf("Items/61001_%d.png", data().eventTopics.getCoinPictureNumber());
  const std::string fileName = item["res"].toText();
  if (fileName.empty()) return "";
  return (kind == ItemKind::Wing ? "Items/wingItem/" : "Items/") + fileName;
}

std::string itemName(int growId) { return itemRecord(growId)["name"].toText(); }

std::string itemAmountText(int growId, int64_t count, const AmountStyle& style) {
  constexpr int64_t kPermanent = -9;
  if (growId == Grow::MONTH_CARD) return "";  // a player has only one
  const auto& csv = data().csv;
  if (!csv.checkItemIsTimeProp(growId)) return "x" + amountText(count, style);
  if (count == kPermanent) return "永久";
  if (csv.checkItemIsTimeSkill(growId)) return std::to_string(count) + "天";
  return count > 0 && count < kSecondsPerDay ? timeText(count, TimeStyle::Rough)
                                             : std::to_string(count / kSecondsPerDay) + "天";
}

std::string itemText(int growId, int64_t count, const AmountStyle& style) {
  const std::string name = itemName(growId), amount = itemAmountText(growId, count, style);
  if (name.empty() || !data().csv.checkItemIsTimeProp(growId)) return name + amount;
  return name + "(" + amount + ")";
}

void showItemView(int growId) {
  const ItemKind kind = data().csv.getKind(growId);
  const bool isWearable = kind == ItemKind::Cannon || kind == ItemKind::Wing;
  hall().open("showItemView", {{"itemId", growId}, {"isWorn", isWearable}});
}

// An item with its own picture, "img", isn't tappable: see showItem().
Value withUntappablePicture(Value item) {
  item.set("img", itemIconPath(int(item["growId"].toInt())));
  return item;
}

void showItemIcon(Sprite& icon, int growId) {
  showPicture(icon, itemIconPath(growId));
  onTap(icon, [growId] {
    playCue(SoundCue::Open);
    showItemView(growId);
  });
}

void ShowItemFunction::operator()(const Row& row, const Value& item,
                                  const AmountStyle& style) const {
  const int growId = int(item["growId"].toInt());
  if (hasPart(row, "Image_icon")) {
    auto& icon = row.part<Sprite>("Image_icon");
    if (item.has("img"))
      showPicture(icon, item["img"].toText());
    else
      showItemIcon(icon, growId);
  }
  showFrame(row, growId);
  if (hasPart(row, "Text_name")) writeName(row, itemName(growId));
  if (hasPart(row, "Text_count"))
    writeCount(row, itemAmountText(growId, item["value"].toInt(), style));
}
