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

constexpr double kSlide = 0.2, kShort = 2, kLong = 5;  // s
constexpr int kFolding = 1, kCounting = 2;             // tags
constexpr int kKnowsIt = 10;                           // players above this level need no guide

class UnlockBar : public PartsNode {
 public:
  explicit UnlockBar(Room& room) : room_(room) {
    addHudSide(*this, Corner::Right, "kelpora/res/hud/UnlockBar.csb");
    room.part<HudEdges>()->add(part("corner"), {Corner::Right, 3});
    in_ = part("Panel_bar").getPosition();
    part("Image_ring").runAction(repeatForever(rotateBy(2, 360)));
    click("Button_upgrade", SoundCue::Open, ignoreDoubleTap([this] { toggle(); }));
    click("Panel_bar", SoundCue::Open, [this] { unlock(); });
    room.playerSeated.connect(this, [this](const SeatRecord& player) {
      if (!player.isSelf) return;
      refresh();
      if (nextUnlock().isCovered() && unlockedLevel() > kKnowsIt) unfold(kShort);
    });
    data().player.changed.connect(this, [this](int id) {
      constexpr int kRelevant[] = {Grow::KELPORA_GROW_GUNMAX, Grow::SEA_EAGLE_STONE,
                                   Grow::SEA_STONE_FRAGMENTS, Grow::KVOR_OCEAN_STAR_ID};
      if (!std::ranges::count(kRelevant, id)) return;
      refresh();
      if (room_.ownSeat() && isVisible() && opensFor(id)) unfold(kShort);
    });
    refresh();
  }

 private:
  // High levels need many items. For these the bar opens only when the player has enough.
  static bool opensFor(int item) {
    constexpr int kQuickly = 500;
    const UnlockPlan plan = nextUnlock();
    return item == Grow::KELPORA_GROW_GUNMAX || plan.isCovered() ||
           (item == plan.currency && unlockedLevel() <= kQuickly);
  }
  bool isAtTop() const { return unlockedLevel() >= room_.roomData.maxCannonLevel; }

  void refresh() {
    setVisible(!hasAllLevels());
    if (!isVisible()) return stopCounting();
    const UnlockPlan plan = nextUnlock();
    const bool covered = plan.isCovered();
    setText("Text_level", "点击解锁" + std::to_string(plan.next.level) + "倍炮");
    showItemIcon(part<Sprite>("Image_item"), covered ? Grow::GOLD : plan.currency);
    setShown("Bar_count", !covered);
    setShown("Image_back", !covered);
    setText("Text_count",
            covered ? "" : std::to_string(plan.owned) + "/" + std::to_string(plan.need));
    part<LoadingBar>("Bar_count")
        .setPercent(plan.need ? 100.f * float(plan.owned) / float(plan.need) : 0);
    setText("Text_gold", covered ? "送" + amountText(plan.next.gold) : "");
    setShown("Image_ring", covered && !isOut_);
    if (plan.verdict != UnlockPlan::Ready) stopCounting();
  }

  // --- In and out ---
  void slide(bool out) {
    Node& bar = part("Panel_bar");
    if (isOut_ == out) return;
    isOut_ = out;
    bar.stopAllActions();
    constexpr float kWay = 110;
    if (out) {
      bar.setPosition(in_ + Vec2{kWay, 0});
      bar.setOpacity(0);
      bar.runAction(sequence(show(), spawn(moveTo(kSlide, in_), fadeIn(kSlide))));
    } else {
      bar.runAction(sequence(spawn(moveTo(kSlide, in_ + Vec2{kWay, 0}), fadeOut(kSlide)), hide(),
                             place(in_)));
    }
    refresh();
  }

  void unfold(double stays) {
    slide(true);
    stopActionByTag(kFolding);
    const UnlockPlan plan = nextUnlock();
    if (plan.isCovered() && !isAtTop()) {
      if (unlockedLevel() <= kKnowsIt) {
        if (!KelporaUserDefault::firstUnlock.get(data().player.getPlayerId()))
          runAction(sequence(wait(2 * kSlide), call([] {
                               if (unlockedLevel() <= kKnowsIt)  // it may be unlocked by now
                                 showGuide(KelporaDef::First_Unlock);
                             })));
        return;
      }
      KelporaUserDefault::firstUnlock.set(data().player.getPlayerId(), true);
      if (plan.verdict == UnlockPlan::Ready) startCounting();
      return;
    }
    runAction(sequence(wait(stays), call([this] { slide(false); })), kFolding);
  }

  void toggle() {
    if (room_.part<WinAnimations>()->isGiftOpen()) return;
    room_.part<GunMenu>()->close();
    if (!isOut_) return unfold(kLong);
    stopActionByTag(kFolding);
    if (!nextUnlock().isCovered() || isAtTop()) slide(false);
  }

  // --- Unlocking ---
  void unlock() {
    if (room_.part<WinAnimations>()->isGiftOpen()) return;
    KelporaUserDefault::clickCannonUnlock.set(true);
    stopCounting();
    if (!nextUnlock().isCovered()) {
      if (showPopup("UnlockCannon")) slide(false);
    } else if (isAtTop()) {
      offerNextZone();
      slide(false);
    } else {
      payUnlock();
    }
  }

  void startCounting() {
    if (getActionByTag(kCounting)) return;
    left_ = kSeconds;
    showLeft();
    runAction(repeatForever(sequence(wait(1), call([this] { count(); }))), kCounting);
  }
  void count() {
    if (isGuiding()) return;  // the player couldn't stop the countdown now
    if (--left_ >= 0) return showLeft();
    stopCounting();
    if (nextUnlock().verdict == UnlockPlan::Ready && !isAtTop()) sendUnlock();
  }
  void showLeft() { setText("Text_auto", std::to_string(left_) + "秒后自动解锁"); }
  void stopCounting() {
    stopActionByTag(kCounting);
    setText("Text_auto", "");
  }

  static constexpr int kSeconds = 5;
  Room& room_;
  Vec2 in_;
  bool isOut_ = false;
  int left_ = 0;
};
REGISTER_ROOM_PART(UnlockBar, RoomLayer::Hud);

}  // namespace
