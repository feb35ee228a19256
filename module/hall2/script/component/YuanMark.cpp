#include "module/hall2/script/component/YuanMark.h"

#include <algorithm>

#include "engine/node/Label.h"
#include "engine/node/Sprite.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/public/script/utils/Amounts.h"

void createYuanMark(Node& parent, Vec2 position, int64_t valueFen) {
  if (!data().switches.isOn("CouponYuan")) return;
  auto& mark = parent.addChild(make<Sprite>("welfare/signin/rmbl.png"), 1, "yuan");
  mark.setPosition(position);
  constexpr float kMaxWidth = 42;
  auto& label = mark.addChild(make<Label>(RMBFormat(valueFen), 18.f));
  label.setPosition(37, 18);
  label.setScale(std::min(1.f, kMaxWidth / label.getContentSize().width));
}
