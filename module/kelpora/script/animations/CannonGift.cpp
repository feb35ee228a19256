#include "module/kelpora/script/animations/CannonGift.h"

#include "engine/action/Actions.h"
#include "module/hall2/script/Hall.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/weapons/Tray.h"

namespace {

constexpr double kLasts = 8;                         // s
constexpr Vec2 kButton{460, 120}, kGoods{640, 460};  // relative to the middle

}  // namespace

CannonGift::CannonGift(Winnings won, std::function<void()> then) : won_(std::move(won)) {
  Node& gift = showEffect("cannonGift", *this, kButton,
                          [this] { showEffect("giftOpens", *this, {}, [this] { list(); }); });
  gift.runAction(ease(Ease::InOut, moveTo(0.5, {0, 20})));
  performWithDelay(
      [this, then = std::move(then)] {
        isOpen = false;
        then();
        end();
      },
      kLasts);
}

void CannonGift::list() {
  hall().show_RewardList(won_.takeList(), this, [this] {
    won_.fall(kGoods);
    const Room* room = Room::current();
    if (Tray* tray = room ? room->part<Tray>() : nullptr) tray->offer(won_.items);
    isGiven_ = true;
    end();
  });
}

void CannonGift::end() {
  if (!isOpen && isGiven_) removeFromParent();
}
