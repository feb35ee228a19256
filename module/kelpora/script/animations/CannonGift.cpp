/*
 * Runs two independent tracks: the box effects that lead to the item list, and a timer that ends
 * the open state. The node has to outlive both, so each track finishes with removeIfDone().
 */
#include "module/kelpora/script/animations/CannonGift.h"

#include "engine/action/Actions.h"
#include "module/hall2/script/Hall.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/weapons/Tray.h"

namespace {

constexpr double kMaxOpenSeconds = 8;
constexpr Vec2 kButtonPosition{460, 120}, kItemsPosition{640, 460};  // relative to the middle

}  // namespace

CannonGift::CannonGift(Winnings winnings, std::function<void()> done)
    : winnings_(std::move(winnings)) {
  Node& gift = showEffect("cannonGift", *this, kButtonPosition,
                          [this] { showEffect("giftOpens", *this, {}, [this] { showItems(); }); });
  gift.runAction(ease(Ease::InOut, moveTo(0.5, {0, 20})));
  performWithDelay(
      [this, done = std::move(done)] {
        // Cleared before done() runs, so that the callback already finds the gift closed. Removal
        // comes last because it can delete this node.
        isOpen = false;
        done();
        removeIfDone();
      },
      kMaxOpenSeconds);
}

void CannonGift::showItems() {
  // takeItems() also keeps the destructor of the winnings from showing the same list again.
  hall().show_RewardList(winnings_.takeItems(), this, [this] {
    winnings_.flyToWinner(kItemsPosition);
    const Room* room = Room::current();
    if (Tray* tray = room ? room->part<Tray>() : nullptr) tray->offer(winnings_.items);
    isClaimed_ = true;
    removeIfDone();
  });
}

void CannonGift::removeIfDone() {
  if (!isOpen && isClaimed_) removeFromParent();
}
