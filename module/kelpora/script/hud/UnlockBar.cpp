// The offer to unlock the next level of the player's cannon. Its bar opens by itself if there is
// progress. If the player can pay the price, the level is unlocked automatically after a few
// seconds.
#include <algorithm>

#include "engine/node/Actions.h"
#include "engine/node/Sprite.h"
#include "engine/ui/Button.h"
#include "engine/ui/Progress.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/guides/Guide.h"
#include "module/kelpora/script/guides/IsCovered.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/guns/Unlock.h"
#include "module/kelpora/script/room/HudButtons.h"
#include "module/kelpora/script/utils/KelporaUserDefault.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/wins/Plates.h"
#include "module/kelpora/script/wins/WinAnimations.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/DoubleTap.h"

namespace {

constexpr double kSlideSeconds = 0.2, kShortStaySeconds = 2, kLongStaySeconds = 5;
// Tags for the two timers that run as actions on this node, so either can be stopped without
// ending the other. The slide runs on Panel_bar instead and needs no tag.
constexpr int kCloseTag = 1, kCountdownTag = 2;
constexpr int kMaxGuidedCannonLevel = 10;  // players with a higher one need no guide

class UnlockBar : public PartsNode {
 public:
  explicit UnlockBar(Room& room) : room_(room) {
    addHudLayout(*this, Side::Right, "kelpora/res/hud/UnlockBar.csb");
    room.part<HudEdges>()->placeAtEdge(part("corner"), {Side::Right, 3});
    // The layout's position is the open one. It must be read before the first slide, as both
    // slides are measured from it.
    openPosition_ = part("Panel_bar").getPosition();
    part("Image_ring").runAction(repeatForever(rotateBy(2, 360)));
    click("Button_upgrade", SoundCue::Open, ignoreDoubleTap([this] { toggle(); }));
    click("Button_upgrade/Text_name", SoundCue::None,
          [this] { part<Button>("Button_upgrade").click(); });
    click("Panel_bar", SoundCue::Open, [this] { handleBarTap(); });
    // When the player sits down, the bar opens by itself only above level 10. Up to that level it
    // would start the guide, so here the texts are just refreshed.
    room.playerSeated.connect(this, [this](const SeatRecord& player) {
      if (!player.isSelf) return;
      refresh();
      if (nextUnlock().canPayWithoutDiamonds() && unlockedCannonLevel() > kMaxGuidedCannonLevel)
        openBar(kShortStaySeconds);
    });
    data().player.changed.connect(this, [this](int growId) {
      constexpr int kUnlockItemIds[] = {Grow::KELPORA_GROW_GUNMAX, Grow::SEA_EAGLE_STONE,
                                        Grow::SEA_STONE_FRAGMENTS, Grow::KVOR_OCEAN_STAR_ID};
      if (!std::ranges::count(kUnlockItemIds, growId)) return;
      refresh();
      // Items that were still flying change the count while the room is being deleted.
      if (isRunning() && room_.ownSeat() && isVisible() && opensAfterChangeOf(growId))
        openBar(kShortStaySeconds);
    });
    refresh();
  }

 private:
  // High levels need many items. For these the bar opens only when the player has enough.
  static bool opensAfterChangeOf(int changedItemId) {
    // Example: with 3 of 5 stones the bar opens at level 500 but stays closed at level 501 until
    // the price is complete.
    constexpr int kMaxEasyLevel = 500;
    const UnlockPlan plan = nextUnlock();
    const bool paysForLevel =
        changedItemId == plan.currencyId ||
        (changedItemId == Grow::SEA_STONE_FRAGMENTS && plan.currencyId == Grow::SEA_EAGLE_STONE);
    return changedItemId == Grow::KELPORA_GROW_GUNMAX ||
           (paysForLevel &&
            (plan.canPayWithoutDiamonds() || unlockedCannonLevel() <= kMaxEasyLevel));
  }
  bool isLevelAtRoomLimit() const { return unlockedCannonLevel() >= room_.roomData.maxCannonLevel; }

  // Everything shown is derived anew from nextUnlock(), so this can be called at any time. With
  // all levels unlocked the bar is hidden and an old countdown must not go on.
  void refresh() {
    setVisible(!hasAllCannonLevels());
    if (!isVisible()) return stopCountdown();
    const UnlockPlan plan = nextUnlock();
    const bool canPay = plan.canPayWithoutDiamonds();
    setText("Text_level", "点击解锁" + std::to_string(plan.nextLevel.level) + "倍炮");
    // The bar has two looks: the missing item with its progress, or, once the price can be paid,
    // the gold that the level gives.
    showItemIcon(part<Sprite>("Image_item"), canPay ? Grow::GOLD : plan.currencyId);
    setShown("Bar_count", !canPay);
    setShown("Image_back", !canPay);
    setText("Text_count",
            canPay ? "" : std::to_string(plan.ownedAmount) + "/" + std::to_string(plan.cost));
    // 3 of 4 items give 75 percent. A cost of 0 would divide by zero, so it counts as 0 percent.
    part<LoadingBar>("Bar_count")
        .setPercent(plan.cost ? 100.f * float(plan.ownedAmount) / float(plan.cost) : 0);
    setText("Text_gold", canPay ? "送" + amountText(plan.nextLevel.rewardGold) : "");
    setShown("Image_glow", canPay);
    setShown("Image_ring", canPay && !isOpen_);
    // The payment can change while the countdown runs, for example when items are spent. Only a
    // price paid by items may be paid automatically.
    if (plan.payment != UnlockPlan::ByItems) stopCountdown();
  }

  // --- Opening and closing ---
  void setOpen(bool isOpen) {
    Node& bar = part("Panel_bar");
    // Opening an open bar again must not restart its slide; openBar() relies on this when it
    // merely renews the timer.
    if (isOpen_ == isOpen) return;
    isOpen_ = isOpen;
    // Without this, the end of an unfinished closing slide would hide the bar that has just been
    // opened.
    bar.stopAllActions();
    constexpr float kSlideDistance = 110;
    if (isOpen) {
      bar.setPosition(openPosition_ + Vec2{kSlideDistance, 0});
      bar.setOpacity(0);
      bar.runAction(
          sequence(show(), together(moveTo(kSlideSeconds, openPosition_), fadeIn(kSlideSeconds))));
    } else {
      // The bar goes back to its open position only after it is hidden, so the jump can't be seen.
      bar.runAction(
          sequence(together(moveTo(kSlideSeconds, openPosition_ + Vec2{kSlideDistance, 0}),
                            fadeOut(kSlideSeconds)),
                   hide(), place(openPosition_)));
    }
    // The ring depends on isOpen_, so it has to be updated after each change.
    refresh();
  }

  // The bar closes after `staySeconds`, unless the player can unlock the level now. If he can pay
  // and it was open, it stays longer.
  void openBar(double staySeconds) {
    const UnlockPlan plan = nextUnlock();
    // This changes the outcome only at the room's level limit: a payable level below the limit
    // returns further down, before any close timer is started.
    if (isOpen_ && plan.canPayWithoutDiamonds()) staySeconds = kLongStaySeconds;
    setOpen(true);
    // A new opening replaces the old close timer. Otherwise the earlier one would close the bar
    // too soon.
    stopActionByTag(kCloseTag);
    if (plan.canPayWithoutDiamonds() && !isLevelAtRoomLimit()) {
      if (unlockedCannonLevel() <= kMaxGuidedCannonLevel) {
        // The slide takes 0.2 seconds and the guide waits 0.4, so the bar has come to rest when
        // the guide points to it.
        if (!KelporaUserDefault::isUnlockGuideDone.get(data().player.getPlayerId()))
          runAction(sequence(wait(2 * kSlideSeconds), call([] {
                               // The player may have unlocked more levels by now.
                               if (unlockedCannonLevel() <= kMaxGuidedCannonLevel)
                                 showGuide(KelporaDef::First_Unlock);
                             })));
        return;
      }
      // A player who can pay above level 10 is past the guide, so it is marked as done for him.
      KelporaUserDefault::isUnlockGuideDone.set(data().player.getPlayerId(), true);
      // With any other payment the bar just stays open and waits for a tap.
      if (plan.payment == UnlockPlan::ByItems) startCountdown();
      return;
    }
    runAction(sequence(wait(staySeconds), call([this] { setOpen(false); })), kCloseTag);
  }

  void toggle() {
    if (room_.part<WinAnimations>()->blocksUnlockBar()) return;
    room_.part<GunMenu>()->close();
    if (!isOpen_) return openBar(kLongStaySeconds);
    // The timer is stopped even if the bar stays open, which it does while the player can unlock
    // the level in this room.
    stopActionByTag(kCloseTag);
    if (!nextUnlock().canPayWithoutDiamonds() || isLevelAtRoomLimit()) setOpen(false);
  }

  // --- Unlocking ---
  void handleBarTap() {
    if (room_.part<WinAnimations>()->blocksUnlockBar()) return;
    KelporaUserDefault::hasTappedUnlockBar.set(true);
    // The tap takes over from the countdown, which could otherwise send its own request while the
    // player is deciding.
    stopCountdown();
    if (!nextUnlock().canPayWithoutDiamonds()) {
      // The bar stays open if the popup could not be shown.
      if (showPopup("UnlockCannon")) setOpen(false);
    } else if (isLevelAtRoomLimit()) {
      offerNextZone();
      setOpen(false);
    } else {
      tryUnlock();
    }
  }

  void startCountdown() {
    // Item changes call openBar() again and again; a running countdown keeps its seconds instead
    // of starting over at 5.
    if (getActionByTag(kCountdownTag)) return;
    secondsLeft_ = kCountdownSeconds;
    showSecondsLeft();
    runAction(repeatForever(sequence(wait(1), call([this] { countDown(); }))), kCountdownTag);
  }
  void countDown() {
    // Otherwise the player couldn't stop the countdown, or wouldn't see what he gets.
    if (isGuideVisible() || isCovered(room_) || isPlateShown(room_, room_.roomData.ownSeatNumber))
      return;
    // The text starts at 5 and the ticks show 4, 3, 2, 1 and 0. The sixth tick reaches -1 and
    // unlocks. Ticks skipped above don't count, so the countdown pauses while something covers the
    // bar.
    if (--secondsLeft_ >= 0) return showSecondsLeft();
    stopCountdown();
    // The plan is read again, as the items may have been spent since the countdown began. The
    // timer is already stopped, so the request is sent once.
    if (nextUnlock().payment == UnlockPlan::ByItems && !isLevelAtRoomLimit()) requestUnlock();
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
