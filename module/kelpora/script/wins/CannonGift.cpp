/*
 * Plays the opening of the gift and then hands over what was won. The constructor starts two
 * independent chains: the effects, whose end opens the list, and a timer that frees the unlock
 * bar. Either can finish last, so both end in removeIfDone().
 */
#include "module/kelpora/script/wins/CannonGift.h"

#include "engine/node/Actions.h"
#include "module/hall2/script/Hall.h"
#include "module/kelpora/script/utils/Effects.h"

namespace {

constexpr double kBlockSeconds = 8;
constexpr Vec2 kStartOffset{460, 120}, kItemsPosition{640, 460};  // the offset is from the middle

}  // namespace

CannonGift::CannonGift(Winnings winnings, std::function<void()> barUnblocked,
                       std::function<void(const Value& items)> listClosed)
    : winnings_(std::move(winnings)), listClosed_(std::move(listClosed)) {
  Node& box = showEffect("cannonGift", *this, kStartOffset,
                         [this] { showEffect("giftOpens", *this, {}, [this] { showItems(); }); });
  box.runAction(ease(Ease::InOut, moveTo(0.5, {0, 20})));
  performWithDelay(
      [this, barUnblocked = std::move(barUnblocked)] {
        // Cleared before the callback, so that it already finds the bar free. Unlike listClosed,
        // barUnblocked must not be empty.
        blocksUnlockBar = false;
        barUnblocked();
        removeIfDone();
      },
      kBlockSeconds);
}

void CannonGift::showItems() {
  hall().show_RewardList(winnings_.takeItemsForList(), this, [this] {
    winnings_.flyToWinner(kItemsPosition);
    if (listClosed_) listClosed_(winnings_.items);
    isListClosed_ = true;
    removeIfDone();
  });
}

void CannonGift::removeIfDone() {
  if (!blocksUnlockBar && isListClosed_) removeFromParent();
}
