/*
 * Works out where won items stand in a row and shows them there one after the other. The caller
 * gets offsets from goodsPlaces and hands them to GoodsRow, which only sets timers. When a timer
 * fires, show builds that item from goodsIcon and goodsLabel.
 */
#include "module/kelpora/script/coins/GoodsRow.h"

#include <algorithm>

#include "module/hall2/script/component/ItemCell.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/public/script/component/Motions.h"

std::vector<float> goodsPlaces(size_t count) {
  static const std::vector<std::vector<float>> kPlaces{{},
                                                       {0},
                                                       {-150, 150},
                                                       {-180, 0, 180},
                                                       {-180, -60, 60, 180},
                                                       {-180, -90, 0, 90, 180},
                                                       {-230, -150, -80, 80, 150, 230},
                                                       {-230, -150, -80, 0, 80, 150, 230},
                                                       {-310, -230, -150, -80, 80, 150, 230, 310}};
  constexpr float kMaxWidth = 1000, kStep = 80;
  // The table covers 0 to 8 items, so the division below has a divisor of at least 8. Nine items
  // stand 80 apart, from -320 to 320; 14 items would need 1040, so their step shrinks to 1000 /
  // 13, about 77.
  if (count < kPlaces.size()) return kPlaces[count];
  return goodsPlaces(count, std::min(kStep, kMaxWidth / float(count - 1)));
}

std::vector<float> goodsPlaces(size_t count, float step) {
  std::vector<float> places;
  // Centers the row on 0: three items with step 80 get -80, 0 and 80.
  for (size_t i = 0; i < count; ++i) places.push_back((float(i) - float(count - 1) / 2) * step);
  return places;
}

Ref<Sprite> goodsIcon(int growId, float size) {
  const std::string picture = itemIcon(growId);
  auto icon = make<Sprite>(picture.empty() ? tables().items.picture(growId) : picture);
  const auto [width, height] = icon->getContentSize();
  // Fits the longer side to `size`, so the proportions stay. The 1 prevents a division by zero for
  // a picture without a size.
  icon->setScale(size / std::max({width, height, 1.f}));
  return icon;
}

Ref<Label> goodsLabel(const std::string& text, float size) {
  auto label = make<Label>(text, size, Color{255, 246, 176});
  label->setOutline({90, 45, 0}, 3);
  return label;
}

GoodsRow::GoodsRow(const Value& items, const std::vector<float>& places, double firstDelay,
                   double interval) {
  // Surplus items or places are ignored. The item and its x are copied because the lambda runs
  // after the constructor has returned.
  for (size_t i = 0; i < std::min(items.size(), places.size()); ++i)
    performWithDelay([this, item = items[i], x = places[i]] { show(item, x); },
                     firstDelay + interval * double(i));
}

void GoodsRow::show(const Value& item, float x) {
  constexpr float kIconSize = 84, kLabelWidth = 110;
  const int id = int(item["growId"].toInt());
  showEffect("prizeBurst", *this, {x, 0});
  Node& prize = addChild(make<Node>());
  prize.setPosition(x, 0);
  showEffect("prizeHalo", prize, {}).setScale(0.55f);
  prize.addChild(goodsIcon(id, kIconSize));
  auto& count = prize.addChild(goodsLabel(itemAmount(id, item["value"].toInt()), 26));
  count.setPosition(0, -56);
  // Only shrinks: a label 220 wide gets scale 0.5, a label 80 wide keeps 1.
  count.setScale(std::min(1.f, kLabelWidth / std::max(count.getContentSize().width, 1.f)));
  popIn(prize);
}
