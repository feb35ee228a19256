// The offer to unlock the next level of the player's cannon. Its bar opens by itself if there is
// progress. If the player can pay the price, the level is unlocked automatically after a few
// seconds.
#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Progress.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/animations/WinAnimations.h"
#include "module/kelpora/script/def/KelporaDef.h"
#include "module/kelpora/script/guides/Guide.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/guns/Unlock.h"
#include "module/kelpora/script/hud/HudButtons.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/utils/KelporaUserDefault.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/DoubleTap.h"

namespace {

constexpr double kSlideSeconds = 0.2, kShortStay = 2, kLongStay = 5;  // s
constexpr int kCloseTag = 1, kCountdownTag = 2;                       // tags
constexpr int kMaxGuideLevel = 10;  // players above this level need no guide

class UnlockBar : public PartsNode {
 public:
  explicit UnlockBar(Room& room) : room_(room) {
    addHudSide(*this, Corner::Right, "kelpora/res/hud/UnlockBar.csb");
    room.part<HudEdges>()->add(part("corner"), {Corner::Right, 3});
    openPosition_ = part("Panel_bar").getPosition();
    part("Image_ring").runAction(repeatForever(rotateBy(2, 360)));
    click("Button_upgrade", SoundCue::Open, ignoreDoubleTap([this] { toggle(); }));
    click("Panel_bar", SoundCue::Open, [this] { unlock(); });
    room.playerSeated.connect(this, [this](const SeatRecord& player) {
      if (!player.isSelf) return;
      refresh();
      if (nextUnlock().isCovered() && unlockedLevel() > kMaxGuideLevel) openBar(kShortStay);
    });
    data().player.changed.connect(this, [this](int id) {
      constexpr int kPriceItems[] = {Grow::KELPORA_GROW_GUNMAX, Grow::SEA_EAGLE_STONE,
                                     Grow::SEA_STONE_FRAGMENTS, Grow::KVOR_OCEAN_STAR_ID};
      if (!std::ranges::count(kPriceItems, id)) return;
      refresh();
      if (room_.ownSeat() && isVisible() && opensFor(id)) openBar(kShortStay);
    });
    refresh();
  }

 private:
  // High levels need many items. For these the bar opens only when the player has enough.
  static bool opensFor(int item) {
    constexpr int kMaxEasyLevel = 500;
    const UnlockPlan plan = nextUnlock();
    return item == Grow::KELPORA_GROW_GUNMAX || plan.isCovered() ||
           (item == plan.currency && unlockedLevel() <= kMaxEasyLevel);
  }
  bool isAtTop() const { return unlockedLevel() >= room_.roomData.maxCannonLevel; }

  void refresh() {
    setVisible(!hasAllLevels());
    if (!isVisible()) return stopCountdown();
    const UnlockPlan plan = nextUnlock();
    const bool isCovered = plan.isCovered();
    setText("Text_level", "点击解锁" + std::to_string(plan.next.level) + "倍炮");
    showItemIcon(part<Sprite>("Image_item"), isCovered ? Grow::GOLD : plan.currency);
    setShown("Bar_count", !isCovered);
    setShown("Image_back", !isCovered);
    setText("Text_count",
            isCovered ? "" : std::to_string(plan.owned) + "/" + std::to_string(plan.cost));
    part<LoadingBar>("Bar_count")
        .setPercent(plan.cost ? 100.f * float(plan.owned) / float(plan.cost) : 0);
    setText("Text_gold", isCovered ? "送" + amountText(plan.next.gold) : "");
    setShown("Image_ring", isCovered && !isOpen_);
    if (plan.payment != UnlockPlan::Ready) stopCountdown();
  }

  // --- In and out ---
  void setOpen(bool open) {
    Node& bar = part("Panel_bar");
    if (isOpen_ == open) return;
    isOpen_ = open;
    bar.stopAllActions();
    constexpr float kSlideDistance = 110;
    if (open) {
      bar.setPosition(openPosition_ + Vec2{kSlideDistance, 0});
      bar.setOpacity(0);
      bar.runAction(
          sequence(show(), spawn(moveTo(kSlideSeconds, openPosition_), fadeIn(kSlideSeconds))));
    } else {
      bar.runAction(sequence(spawn(moveTo(kSlideSeconds, openPosition_ + Vec2{kSlideDistance, 0}),
                                   fadeOut(kSlideSeconds)),
                             hide(), place(openPosition_)));
    }
    refresh();
  }

  void openBar(double staySeconds) {
    setOpen(true);
    stopActionByTag(kCloseTag);
    const UnlockPlan plan = nextUnlock();
    if (plan.isCovered() && !isAtTop()) {
      if (unlockedLevel() <= kMaxGuideLevel) {
        if (!KelporaUserDefault::firstUnlock.get(data().player.getPlayerId()))
          runAction(sequence(wait(2 * kSlideSeconds), call([] {
                               if (unlockedLevel() <= kMaxGuideLevel)  // it may be unlocked by now
                                 showGuide(KelporaDef::First_Unlock);
                             })));
        return;
      }
      KelporaUserDefault::firstUnlock.set(data().player.getPlayerId(), true);
      if (plan.payment == UnlockPlan::Ready) startCountdown();
      return;
    }
    runAction(sequence(wait(staySeconds), call([this] { setOpen(false); })), kCloseTag);
  }

  void toggle() {
    if (room_.part<WinAnimations>()->isGiftOpen()) return;
    room_.part<GunMenu>()->close();
    if (!isOpen_) return openBar(kLongStay);
    stopActionByTag(kCloseTag);
    if (!nextUnlock().isCovered() || isAtTop()) setOpen(false);
  }

  // --- Unlocking ---
  void unlock() {
    if (room_.part<WinAnimations>()->isGiftOpen()) return;
    KelporaUserDefault::clickCannonUnlock.set(true);
    stopCountdown();
    if (!nextUnlock().isCovered()) {
      if (showPopup("UnlockCannon")) setOpen(false);
    } else if (isAtTop()) {
      offerNextZone();
      setOpen(false);
    } else {
      payUnlock();
    }
  }

  void startCountdown() {
    if (getActionByTag(kCountdownTag)) return;
    secondsLeft_ = kCountdownSeconds;
    showSecondsLeft();
    runAction(repeatForever(sequence(wait(1), call([this] { countDown(); }))), kCountdownTag);
  }
  void countDown() {
    if (isGuiding()) return;  // the player couldn't stop the countdown now
    if (--secondsLeft_ >= 0) return showSecondsLeft();
    stopCountdown();
    if (nextUnlock().payment == UnlockPlan::Ready && !isAtTop()) sendUnlock();
  }
  void showSecondsLeft() { setText("Text_auto", std::to_string(secondsLeft_) + "秒后自动解锁"); }
  void stopCountdown() {
    stopActionByTag(kCountdownTag);
    setText("Text_auto", "");
  }

  static constexpr int kCountdownSeconds = 5;
  Room& room_;
  Vec2 openPosition_;
  bool isOpen_ = false;
  int secondsLeft_ = 0;
};
REGISTER_ROOM_PART(UnlockBar, RoomLayer::Hud);

}  // namespace
