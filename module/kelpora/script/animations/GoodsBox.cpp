#include "module/kelpora/script/animations/GoodsBox.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/kelpora/script/coins/GoodsRow.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/public/script/utils/Random.h"

namespace {

constexpr float kBeforeGun = 230, kIcon = 60;
constexpr double kFlies = 1.03, kOpens = 2.73;  // s after the box has appeared
constexpr double kJumps = 2, kLatest = 0.67;    // an icon's flight, and when the last one starts
constexpr int64_t kMostIcons = 10;

}  // namespace

GoodsBox::GoodsBox(Room& room, Winnings won, Vec2 from)
    : room_(room),
      won_(std::move(won)),
      to_(room.fieldView.inFrontOf(won_.seat, kBeforeGun)),
      own_(won_.seat == room.roomData.selfSeat) {
  showEffect("boxAppears", *this, from);
  Node& box = showEffect(own_ ? "ownGoodsBox" : "goodsBox", *this, from);
  box.runAction(sequence(wait(kFlies - 0.2), moveTo(0.2, to_)));
  performWithDelay([] { sounds().playEffect("treasureBoxShake"); }, kFlies);
  performWithDelay([this] { open(); }, kOpens);
}

void GoodsBox::open() {
  const std::vector<float> sides{200, -200};
  for (size_t i = 0; i < won_.items.size(); ++i)
    jump(won_.items[i], won_.items.size() > 1 && i < sides.size() ? sides[i] : 0);
  performWithDelay(
      [this] {
        won_.reveal();
        removeFromParent();
      },
      kLatest + kJumps);
}

// The icons of an item fly in a curve to one side, rest in a small heap, and fly to the winner.
void GoodsBox::jump(const Value& item, float side) {
  const int id = int(item["growId"].toInt());
  const float turn = side < 0 ? -1.f : 1.f;
  const Vec2 home = to_ - room_.fieldView.toMiddle(won_.seat) * (kBeforeGun - 20);
  const int64_t icons = std::clamp<int64_t>(item["value"].toInt(), 1, kMostIcons);
  for (int64_t i = 0; i < icons; ++i) {
    Node& icon = addChild(goodsIcon(id, kIcon));
    icon.setPosition(to_);
    icon.setVisible(false);
    const Vec2 heap = to_ + Vec2{side + randomBetween(-80.f, 100.f), randomBetween(-60.f, 75.f)};
    icon.runAction(
        sequence(wait(randomBetween(0., kLatest)), show(),
                 bezierTo(0.5, to_ + Vec2{turn * 100, 250}, to_ + Vec2{turn * 160, 260}, heap),
                 moveBy(0.5, {0, 40}), wait(0.75), moveTo(0.25, home), removeSelf()));
  }
  if (!own_) return;
  auto& label = addChild(goodsLabel(itemText(id, item["value"].toInt()), 26), 1);
  label.setPosition(to_ + Vec2{side, 0});
  label.runAction(sequence(wait(kJumps), removeSelf()));
}
