#include "module/hall2/script/component/YuanMark.h"

#include <algorithm>

#include "engine/draw/Label.h"
#include "engine/draw/Sprite.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/public/script/utils/Amounts.h"

void createYuanMark(Node& parent, Vec2 place, int64_t fen) {
  if (!data().switches.isOn("CouponYuan")) return;
  auto& mark = parent.addChild(make<Sprite>("welfare/signin/rmbl.png"), 1, "yuan");
  mark.setPosition(place);
  constexpr float kRoom = 42;
  auto& text = mark.addChild(make<Label>(RMBFormat(fen), 18.f));
  text.setPosition(37, 18);
  text.setScale(std::min(1.f, kRoom / text.getContentSize().width));
}
