/*
 * Counts the player's caught fish and lottery points and shows them on a bar beside the draw
 * button. The counters live in the player data: a catch or a server reply writes them through
 * setFishCountAndPoints, and the change signal makes the Jackpot part refresh. The bar opens on a
 * catch that brings points and closes after a while. A draw is answered by fish_lotter, which
 * reveals the prize and clears both counters, or by fish_lotter_fail, which puts back the server's
 * values.
 */
#include "module/kelpora/script/hud/Jackpot.h"

#include <algorithm>

#include "engine/node/Actions.h"
#include "engine/ui/Progress.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/guides/Guide.h"
#include "module/kelpora/script/hud/LotteryPopup.h"
#include "module/kelpora/script/hud/PopupPhoneChargeTip.h"
#include "module/kelpora/script/room/HudButtons.h"
#include "module/kelpora/script/utils/KelporaUserDefault.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/Amounts.h"
#include "module/public/script/utils/DoubleTap.h"

namespace jackpot {

int64_t caughtFishCount() { return data().player.count(Grow::KVOR_LOTTER_FISH); }
int64_t lotteryPoints() { return data().player.count(Grow::KVOR_LOTTER_CREDITS); }

// Caps both values from above, so fish caught beyond the needed count don't add to it, though
// their points still do up to the maximum.
void setFishCountAndPoints(int64_t caughtCount, int64_t points) {
  data().player.setGrows(Value::list(
      {{{"growId", Grow::KVOR_LOTTER_FISH}, {"value", std::min(caughtCount, kNeededFishCount)}},
       {{"growId", Grow::KVOR_LOTTER_CREDITS}, {"value", std::min(points, kMaxLotteryPoints)}}}));
}

const Value& grades() { return tables().lottery["fishLottery"]; }

// Of the reached grades, the one that needs the most points.
int reachedGradeId() {
  int64_t highestPoints = 0;
  int bestGradeId = 0;
  for (const Value& grade : grades()) {
    const int64_t neededPoints = grade["credits"].toInt();
    if (neededPoints > lotteryPoints() || grade["fish"].toInt() > caughtFishCount() ||
        neededPoints <= highestPoints)
      continue;
    highestPoints = neededPoints;
    bestGradeId = int(grade["id"].toInt());
  }
  return bestGradeId;
}

bool needsGuide() {
  constexpr int kGuideEndLevel = 2;
  // Both must hold: a level below 2, and a guide not yet marked as done for this player on this
  // device's stored settings.
  return data().player.count(Grow::KVOR_PLAYER_LV) < kGuideEndLevel &&
         !KelporaUserDefault::isLotteryGuideDone.get(data().player.getPlayerId());
}

}  // namespace jackpot

namespace {

class Jackpot : public PartsNode {
 public:
  // The ring is left out in the score race zone.
  explicit Jackpot(Room& room) : hasRing_(room.zone.id != Zone::ScoreRace) {
    // Players with a higher level don't need the guide.
    if (!jackpot::needsGuide())
      KelporaUserDefault::isLotteryGuideDone.set(data().player.getPlayerId(), true);
    addHudLayout(*this, Side::Left, "kelpora/res/hud/Jackpot.csb");
    room.part<HudEdges>()->placeAtEdge(part("corner"), {Side::Left, 2});
    createHudButton(part("corner"), {.name = "Button_charge",
                                     .picture = "gameUI/charge.png",
                                     .text = "抽奖",
                                     .open = ignoreDoubleTap([this] { setBarOpen(!isBarOpen_); })});
    part("Image_ring").runAction(repeatForever(rotateBy(2, 360)));
    click("Image_charge", SoundCue::Open, [this] {
      setBarOpen(false);
      openGoldFishLottery();
    });
    room.fishCaught.connect(this, [this](const Room::CaughtFish& caught) {
      // Catches of other players, and own ones that bring no lottery points, don't count.
      if (!caught.seat.isSelf || !caught.lotteryPoints) return;
      // Counted here without waiting for the server. It must come before setBarOpen, which decides
      // by the new count whether the bar closes by itself.
      jackpot::setFishCountAndPoints(jackpot::caughtFishCount() + 1,
                                     jackpot::lotteryPoints() + caught.lotteryPoints);
      setBarOpen(true);
    });
    // Covers changes from anywhere, including the replies handled below.
    data().player.changed.connect(this, [this](int growId) {
      if (growId == Grow::KVOR_LOTTER_FISH || growId == Grow::KVOR_LOTTER_CREDITS) refresh();
    });
    // The bar starts as closed, so this call is a real change and also fills in the texts for the
    // first time.
    setBarOpen(true);
    constexpr double kGuideCheckInterval = 4;
    schedule([this] { startGuideIfNeeded(); }, kGuideCheckInterval);
  }

 private:
  // Depends on isBarOpen_ as well as on the counters, since the ring turns only while the bar is
  // closed. setBarOpen therefore calls it after changing that state.
  void refresh() {
    const int64_t fishCount = jackpot::caughtFishCount();
    part<LoadingBar>("LoadingBar_count")
        .setPercent(100.f * float(fishCount) / float(jackpot::kNeededFishCount));
    setText("Text_count",
            std::to_string(fishCount) + "/" + std::to_string(jackpot::kNeededFishCount));
    setText("Text_jackpot", amountText(jackpot::lotteryPoints(), kTwoDecimalsAmountStyle));
    const bool canDraw = fishCount >= jackpot::kNeededFishCount;
    setShown("Image_glow", canDraw);
    setShown("Image_ring", hasRing_ && canDraw && !isBarOpen_);
  }

  // Comes after the guide for unlocking a level, and only once per visit.
  void startGuideIfNeeded() {
    // Called every 4 seconds. The result of showGuide is stored, so if it returns false, the next
    // check tries again.
    if (!hasShownGuide_ && jackpot::caughtFishCount() >= jackpot::kNeededFishCount &&
        jackpot::needsGuide() &&
        KelporaUserDefault::isUnlockGuideDone.get(data().player.getPlayerId()))
      hasShownGuide_ = showGuide(KelporaDef::First_Charges);
  }

  // The bar closes by itself. But for a new player it stays open once he can draw.
  void setBarOpen(bool isOpen) {
    constexpr double kSlideSeconds = 0.2, kOpenSeconds = 4;
    constexpr int kCloseTag = 1;
    // Cancels the pending close, so that each further catch gives the bar its full 4 seconds
    // again.
    stopActionByTag(kCloseTag);
    const bool closesItself =
        jackpot::caughtFishCount() < jackpot::kNeededFishCount || !jackpot::needsGuide();
    if (isOpen && closesItself)
      runAction(sequence(wait(kOpenSeconds), call([this] { setBarOpen(false); })), kCloseTag);
    // If the state stays the same, only the timer above was renewed, and the slide isn't repeated.
    if (std::exchange(isBarOpen_, isOpen) == isOpen) return;
    refresh();
    Node& bar = part("Image_charge");
    // Stops a slide that is still under way, or its last step could hide a bar that has just been
    // opened.
    bar.stopAllActions();
    if (isOpen) {
      bar.setScaleX(0.01f);
      bar.runAction(sequence(show(), scaleTo(kSlideSeconds, 1, 1)));
    } else {
      // Hides the bar only after it has shrunk; on opening, show comes first for the same reason.
      bar.runAction(sequence(scaleTo(kSlideSeconds, 0.01f, 1), hide()));
    }
  }

  const bool hasRing_;  // around the button, when the player can draw
  bool isBarOpen_ = false, hasShownGuide_ = false;
};
REGISTER_ROOM_PART(Jackpot, RoomLayer::Hud);

const bool areHandlersAdded = Room::addHandlers({
    {"fish_lotter",
     [](Room& room, SeatRecord& seat, const Value& reply) {
       Winnings winnings(
           room, seat,
           Value::list({{{"growId", reply["awardGrowId"]}, {"value", reply["awardGrowCnt"]}}}));
       // The popup and the counters belong to the own player, so a draw at another seat ends here.
       if (!seat.isSelf) return;
       auto* popup = getPopup<LotteryPopup>("popupphonecharge");
       // The prize goes to the popup only while it waits for a reply. The counters are cleared in
       // either case, because the draw has used them up.
       if (popup && popup->awaitsReply())
         popup->revealPrize(std::move(winnings), reply["lotterId"]);
       jackpot::setFishCountAndPoints(0, 0);
     }},
    {"fish_lotter_fail",
     [](Room& room, const Value& reply) {
       // This handler isn't given a seat, so it compares the seat number itself and ignores
       // failures of others.
       if (!room.ownSeat() || reply["seat"] != room.ownSeat()->seatNumber) return;
       jackpot::setFishCountAndPoints(reply["fishNum"].toInt(), reply["credits"].toInt());
       if (auto* popup = getPopup<LotteryPopup>("popupphonecharge")) popup->handleFailure();
     }},
    {"KVOR_GOLD_FISH_CLEAR",  // a new day has begun
     [](Room&, const Value&) { jackpot::setFishCountAndPoints(0, jackpot::lotteryPoints()); }},
});

}  // namespace
