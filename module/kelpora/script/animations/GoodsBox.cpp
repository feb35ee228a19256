/*
 * Carries won items from a point of the field to the winner in timed steps. The constructor
 * schedules the flight and the opening, open() throws the icons of each item, and a last timer
 * reveals the winnings and removes the node. The steps are tied together only by the constants
 * below, so a change to one duration must be matched in the others.
 */
#include "module/kelpora/script/animations/GoodsBox.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/kelpora/script/coins/GoodsRow.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/public/script/utils/Random.h"

namespace {

constexpr float kGunDistance = 230, kIconSize = 60;
constexpr double kArrivalDelay = 1.03, kOpenDelay = 2.73;  // after the box has appeared
constexpr double kIconSeconds = 2, kMaxIconDelay = 0.67;   // of an icon's flight
constexpr int64_t kMaxIcons = 10;

}  // namespace

// The parameter has been moved from once winnings_ is set, so to_ and isOwn_ read the seat from
// the member, which must be initialized before them.
GoodsBox::GoodsBox(Room& room, Winnings winnings, Vec2 from)
    : room_(room),
      winnings_(std::move(winnings)),
      to_(room.fieldView.inFrontOf(winnings_.seat, kGunDistance)),
      isOwn_(winnings_.seat == room.roomData.selfSeat) {
  showEffect("boxAppears", *this, from);
  Node& box = showEffect(isOwn_ ? "ownGoodsBox" : "goodsBox", *this, from);
  // Waits 0.83 s and flies for 0.2 s, so the box arrives just as the shaking sound starts.
  box.runAction(sequence(wait(kArrivalDelay - 0.2), moveTo(0.2, to_)));
  performWithDelay([] { sounds().playEffect("treasureBoxShake"); }, kArrivalDelay);
  performWithDelay([this] { open(); }, kOpenDelay);
}

void GoodsBox::open() {
  const std::vector<float> offsetsX{200, -200};
  // Two items go to opposite sides, 200 and -200. A single item, or a third one, stays in the
  // middle.
  for (size_t i = 0; i < winnings_.items.size(); ++i)
    throwIcons(winnings_.items[i],
               winnings_.items.size() > 1 && i < offsetsX.size() ? offsetsX[i] : 0);
  // The last icon can start 0.67 s after the opening and flies for 2 s, so the counts change after
  // 2.67 s, when all icons have arrived.
  performWithDelay(
      [this] {
        winnings_.reveal();
        removeFromParent();
      },
      kMaxIconDelay + kIconSeconds);
}

// The icons of an item fly in a curve to one side, rest in a small heap, and fly to the winner.
void GoodsBox::throwIcons(const Value& item, float offsetX) {
  const int id = int(item["growId"].toInt());
  const float direction = offsetX < 0 ? -1.f : 1.f;
  // Goes from the box against the direction to the middle, back towards the winner.
  const Vec2 goal = to_ - room_.fieldView.toMiddle(winnings_.seat) * (kGunDistance - 20);
  // An amount of 250 is shown by 10 icons, and 0 still by one.
  const int64_t icons = std::clamp<int64_t>(item["value"].toInt(), 1, kMaxIcons);
  for (int64_t i = 0; i < icons; ++i) {
    Node& icon = addChild(goodsIcon(id, kIconSize));
    icon.setPosition(to_);
    icon.setVisible(false);
    const Vec2 heapPosition =
        to_ + Vec2{offsetX + randomBetween(-80.f, 100.f), randomBetween(-60.f, 75.f)};
    // Random starts spread the icons out. The steps after the wait add up to kIconSeconds: 0.5 +
    // 0.5 + 0.75 + 0.25 = 2.
    icon.runAction(sequence(wait(randomBetween(0., kMaxIconDelay)), show(),
                            bezierTo(0.5, to_ + Vec2{direction * 100, 250},
                                     to_ + Vec2{direction * 160, 260}, heapPosition),
                            moveBy(0.5, {0, 40}), wait(0.75), moveTo(0.25, goal), removeSelf()));
  }
  if (!isOwn_) return;
  auto& label = addChild(goodsLabel(itemText(id, item["value"].toInt()), 26), 1);
  label.setPosition(to_ + Vec2{offsetX, 0});
  label.runAction(sequence(wait(kIconSeconds), removeSelf()));
}
