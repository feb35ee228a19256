/*
 * Places won items side by side and builds the icons and labels that other win animations use too.
 * GoodsRow schedules one addItem() for each item, so that they appear in turn. addItem() puts
 * icon, halo and amount on one node that pops in as a whole.
 */
#include "module/kelpora/script/wins/GoodsRow.h"

#include <algorithm>

#include "module/hall2/script/component/ItemCell.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/public/script/component/Motions.h"

std::vector<float> itemOffsetsX(size_t count) {
  static const std::vector<std::vector<float>> kOffsetsX{
      {},
      {0},
      {-150, 150},
      {-180, 0, 180},
      {-180, -60, 60, 180},
      {-180, -90, 0, 90, 180},
      {-230, -150, -80, 80, 150, 230},
      {-230, -150, -80, 0, 80, 150, 230},
      {-310, -230, -150, -80, 80, 150, 230, 310}};
  constexpr float kMaxWidth = 1000, kItemDistance = 80;
  // The table covers 0 to 8 items, so `count - 1` below is at least 8. Ten items stay 80 apart,
  // while 21 get 1000 / 20 = 50.
  if (count < kOffsetsX.size()) return kOffsetsX[count];
  return itemOffsetsX(count, std::min(kItemDistance, kMaxWidth / float(count - 1)));
}

std::vector<float> itemOffsetsX(size_t count, float itemDistance) {
  std::vector<float> offsetsX;
  for (size_t i = 0; i < count; ++i)
    offsetsX.push_back((float(i) - float(count - 1) / 2) * itemDistance);
  return offsetsX;
}

Ref<Sprite> itemSprite(int growId, float size) {
  const std::string picture = itemIconPath(growId);
  auto icon = make<Sprite>(picture.empty() ? tables().items.picture(growId) : picture);
  const auto [width, height] = icon->getContentSize();
  // The longer side gets the wanted size: a picture of 120 x 60 is scaled by 0.5 for a size of 60.
  // The 1 prevents a division by zero for an empty picture.
  icon->setScale(size / std::max({width, height, 1.f}));
  return icon;
}

Ref<Label> wonItemLabel(const std::string& text, float fontSize) {
  auto label = make<Label>(text, fontSize, Color{255, 246, 176});
  label->setOutline({90, 45, 0}, 3);
  return label;
}

GoodsRow::GoodsRow(const Value& items, const std::vector<float>& offsetsX, double firstDelay,
                   double intervalSeconds) {
  // Items without an offset are left out. Each lambda has its own copy of the item, since `items`
  // may be gone when it runs.
  for (size_t i = 0; i < std::min(items.size(), offsetsX.size()); ++i)
    performWithDelay([this, item = items[i], x = offsetsX[i]] { addItem(item, x); },
                     firstDelay + intervalSeconds * double(i));
}

void GoodsRow::addItem(const Value& item, float x) {
  constexpr float kIconSize = 84, kMaxLabelWidth = 110;
  const int growId = int(item["growId"].toInt());
  showEffect("prizeBurst", *this, {x, 0});
  Node& prize = addChild(make<Node>());
  prize.setPosition(x, 0);
  showEffect("prizeHalo", prize, {}).setScale(0.55f);
  prize.addChild(itemSprite(growId, kIconSize));
  auto& amountLabel =
      prize.addChild(wonItemLabel(itemAmountText(growId, item["value"].toInt()), 26));
  amountLabel.setPosition(0, -56);
  // Only shrinks: a label 220 wide is scaled by 0.5, one of 80 keeps its size.
  amountLabel.setScale(
      std::min(1.f, kMaxLabelWidth / std::max(amountLabel.getContentSize().width, 1.f)));
  popIn(prize);
}
