/*
 * Plays the opening of a box with won items. The constructor starts the effect at `from` and
 * schedules the move in front of the gun, the sound and open(). open() lets throwIcons() send out
 * the icons of each item and, after the longest possible flight, shows the new counts and removes
 * the node.
 */
#include "module/kelpora/script/wins/GoodsBox.h"

#include <algorithm>

#include "engine/node/Actions.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/wins/GoodsRow.h"
#include "module/public/script/utils/Random.h"

namespace {

constexpr float kGunDistance = 230, kIconSize = 60;
constexpr double kArrivalDelay = 1.03, kOpenDelay = 2.73;       // after the box has appeared
// The timed steps of an icon in throwIcons() must add up to the flight time: 0.5 + 0.5 + 0.75 +
// 0.25 = 2.
constexpr double kIconFlightSeconds = 2, kMaxIconDelay = 0.67;  // the delay is before the flight
constexpr int64_t kMaxIcons = 10;

}  // namespace

// winnings_ is declared before openPosition_ and isOwn_, so it is already filled when they read
// the seat number from it. The parameter has been moved from by then.
GoodsBox::GoodsBox(Room& room, Winnings winnings, Vec2 from)
    : room_(room),
      winnings_(std::move(winnings)),
      openPosition_(room.fieldView.inFrontOf(winnings_.seatNumber, kGunDistance)),
      isOwn_(winnings_.seatNumber == room.roomData.ownSeatNumber) {
  showEffect("boxAppears", *this, from);
  Node& box = showEffect(isOwn_ ? "ownGoodsBox" : "goodsBox", *this, from);
  box.runAction(sequence(wait(kArrivalDelay - 0.2), moveTo(0.2, openPosition_)));
  performWithDelay([] { sounds().playEffect("treasureBoxShake"); }, kArrivalDelay);
  performWithDelay([this] { open(); }, kOpenDelay);
}

void GoodsBox::open() {
  // Two items go to 200 and -200. A single item stays at 0, as does any item after the second.
  const std::vector<float> offsetsX{200, -200};
  for (size_t i = 0; i < winnings_.items.size(); ++i)
    throwIcons(winnings_.items[i],
               winnings_.items.size() > 1 && i < offsetsX.size() ? offsetsX[i] : 0);
  performWithDelay(
      [this] {
        // Must come before the removal, which can delete this node and its winnings.
        winnings_.showNewCounts();
        removeFromParent();
      },
      kMaxIconDelay + kIconFlightSeconds);
}

// The icons of an item fly in a curve to one side, rest in a small heap, and fly to the winner.
void GoodsBox::throwIcons(const Value& item, float offsetX) {
  const int growId = int(item["growId"].toInt());
  // An offset of 0 counts as right, so a single item also flies in a curve.
  const float sideSign = offsetX < 0 ? -1.f : 1.f;
  const Vec2 endPosition =
      openPosition_ - room_.fieldView.directionToMiddle(winnings_.seatNumber) * (kGunDistance - 20);
  const int64_t iconCount = std::clamp<int64_t>(item["value"].toInt(), 1, kMaxIcons);
  for (int64_t i = 0; i < iconCount; ++i) {
    Node& icon = addChild(itemSprite(growId, kIconSize));
    icon.setPosition(openPosition_);
    icon.setVisible(false);
    const Vec2 heapPosition =
        openPosition_ + Vec2{offsetX + randomBetween(-80.f, 100.f), randomBetween(-60.f, 75.f)};
    icon.runAction(sequence(wait(randomBetween(0., kMaxIconDelay)), show(),
                            bezierTo(0.5, openPosition_ + Vec2{sideSign * 100, 250},
                                     openPosition_ + Vec2{sideSign * 160, 260}, heapPosition),
                            moveBy(0.5, {0, 40}), wait(0.75), moveTo(0.25, endPosition),
                            removeSelf()));
  }
  if (!isOwn_) return;
  auto& label = addChild(wonItemLabel(itemText(growId, item["value"].toInt()), 26), 1);
  label.setPosition(openPosition_ + Vec2{offsetX, 0});
  label.runAction(sequence(wait(kIconFlightSeconds), removeSelf()));
}
