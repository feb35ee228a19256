/*
 * Adds a small picture with the coupon's value to an item cell, and leaves the cell alone for
 * other items or while the switch CouponYuan is off.
 */
#include "module/hall2/script/component/YuanMark.h"

#include <algorithm>

#include "engine/node/Label.h"
#include "engine/node/Sprite.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/public/script/utils/Amounts.h"

void createYuanMark(Node& itemCell, const Value& item) {
  if (item["growId"] != Grow::COUPON || !data().switches.isOn("CouponYuan")) return;
  auto& mark = itemCell.addChild(make<Sprite>("welfare/signin/rmbl.png"), 1);
  const auto [width, height] = itemCell.getContentSize();
  mark.setPosition(width - 20, height - 8);
  constexpr float kMaxWidth = 42;
  auto& label = mark.addChild(make<Label>(RMBFormat(item["value"].toInt()), 18.f));
  label.setPosition(37, 18);
  // Only shrinks: a text 84 wide is scaled by 0.5, one 30 wide keeps its size.
  label.setScale(std::min(1.f, kMaxWidth / label.getContentSize().width));
}
