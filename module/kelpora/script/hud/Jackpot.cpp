#include "module/kelpora/script/hud/Jackpot.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/ui/Progress.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/def/KelporaDef.h"
#include "module/kelpora/script/guides/Guide.h"
#include "module/kelpora/script/hud/HudButtons.h"
#include "module/kelpora/script/popup/LotteryPopup.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/popup/PopupPhoneChargeTip.h"
#include "module/kelpora/script/utils/KelporaUserDefault.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/Amounts.h"
#include "module/public/script/utils/DoubleTap.h"

namespace jackpot {

int64_t fish() { return data().player.grow(Grow::KVOR_LOTTER_FISH); }
int64_t credits() { return data().player.grow(Grow::KVOR_LOTTER_CREDITS); }

void set(int64_t fish, int64_t credits) {
  data().player.setGrows(Value::list(
      {{{"growId", Grow::KVOR_LOTTER_FISH}, {"value", std::min(fish, kNeededFish)}},
       {{"growId", Grow::KVOR_LOTTER_CREDITS}, {"value", std::min(credits, kMaxCredits)}}}));
}

const Value& grades() { return tables().lottery["fishLottery"]; }

// Of the reached grades, the one that needs the most credits.
int reachedGrade() {
  int64_t highestCredits = 0;
  int bestGrade = 0;
  for (const Value& grade : grades()) {
    const int64_t neededCredits = grade["credits"].toInt();
    if (neededCredits > credits() || grade["fish"].toInt() > fish() ||
        neededCredits <= highestCredits)
      continue;
    highestCredits = neededCredits;
    bestGrade = int(grade["id"].toInt());
  }
  return bestGrade;
}

bool isNewcomer() {
  constexpr int kGuideEndLevel = 2;
  return data().player.grow(Grow::KVOR_PLAYER_LV) < kGuideEndLevel &&
         !KelporaUserDefault::firstPhoneChargeGuide.get(data().player.getPlayerId());
}

}  // namespace jackpot

namespace {

class Jackpot : public PartsNode {
 public:
  explicit Jackpot(Room& room) {
    // Players with a higher level don't need the guide.
    if (!jackpot::isNewcomer())
      KelporaUserDefault::firstPhoneChargeGuide.set(data().player.getPlayerId(), true);
    addHudSide(*this, Corner::Left, "kelpora/res/hud/Jackpot.csb");
    room.part<HudEdges>()->add(part("corner"), {Corner::Left, 2});
    showHudButton(part("corner"), {.name = "Button_charge",
                                   .picture = "gameUI/charge.png",
                                   .text = "抽奖",
                                   .open = ignoreDoubleTap([this] { setOpen(!isOpen_); })});
    part("Image_ring").runAction(repeatForever(rotateBy(2, 360)));
    click("Image_charge", SoundCue::Open, [this] {
      setOpen(false);
      showPhoneCharge();
    });
    room.caught.connect(this, [this](const Room::Caught& caught) {
      if (!caught.seat.isSelf || !caught.credits) return;
      jackpot::set(jackpot::fish() + 1, jackpot::credits() + caught.credits);
      setOpen(true);
    });
    data().player.changed.connect(this, [this](int id) {
      if (id == Grow::KVOR_LOTTER_FISH || id == Grow::KVOR_LOTTER_CREDITS) refresh();
    });
    refresh();
    setOpen(true);
    constexpr double kGuideCheckSeconds = 4;
    schedule([this] { checkGuide(); }, kGuideCheckSeconds);
  }

 private:
  void refresh() {
    const int64_t fish = jackpot::fish();
    part<LoadingBar>("LoadingBar_count")
        .setPercent(100.f * float(fish) / float(jackpot::kNeededFish));
    setText("Text_count", std::to_string(fish) + "/" + std::to_string(jackpot::kNeededFish));
    constexpr AmountStyle kCreditsStyle{10'000, 2, "万", "亿"};
    setText("Text_jackpot", amountText(jackpot::credits(), kCreditsStyle));
    setShown("Image_ring", fish >= jackpot::kNeededFish);
  }

  // Comes after the guide for unlocking a level, and only once per visit.
  void checkGuide() {
    if (!hasShownGuide_ && jackpot::fish() >= jackpot::kNeededFish && jackpot::isNewcomer() &&
        KelporaUserDefault::firstUnlock.get(data().player.getPlayerId()))
      hasShownGuide_ = showGuide(KelporaDef::First_Charges);
  }

  // The bar closes by itself. But for a new player it stays open once he can draw.
  void setOpen(bool open) {
    constexpr double kSlideSeconds = 0.2, kOpenSeconds = 4;
    constexpr int kCloseTag = 1;
    stopActionByTag(kCloseTag);
    const bool closesItself = jackpot::fish() < jackpot::kNeededFish || !jackpot::isNewcomer();
    if (open && closesItself)
      runAction(sequence(wait(kOpenSeconds), call([this] { setOpen(false); })), kCloseTag);
    if (std::exchange(isOpen_, open) == open) return;
    Node& bar = part("Image_charge");
    bar.stopAllActions();
    if (open) {
      bar.setScaleX(0.01f);
      bar.runAction(sequence(show(), scaleTo(kSlideSeconds, 1, 1)));
    } else {
      bar.runAction(sequence(scaleTo(kSlideSeconds, 0.01f, 1), hide()));
    }
  }

  bool isOpen_ = false, hasShownGuide_ = false;
};
REGISTER_ROOM_PART(Jackpot, RoomLayer::Hud);

// The player gets the prize immediately, but it is hidden until the returned Hold is released.
Hold givePrize(Room& room, SeatRecord& seat, int item, int64_t count) {
  if (item != Grow::GOLD) return seat.addWonItem(item, count);
  room.addGold(seat, count);
  return seat.purse().hold(count);
}

const bool handlers = Room::addHandlers({
    {"fish_lotter",
     [](Room& room, SeatRecord& seat, const Value& reply) {
       const int item = int(reply["awardGrowId"].toInt());
       const int64_t count = reply["awardGrowCnt"].toInt();
       Hold prize = givePrize(room, seat, item, count);
       if (!seat.isSelf) return;
       auto* popup = getPopup<LotteryPopup>("popupphonecharge");
       if (popup && popup->isWaiting())
         popup->reveal(reply, std::move(prize));
       else
         hall().show_RewardList(Value::list({{{"growId", item}, {"value", count}}}));
       jackpot::set(0, 0);
     }},
    {"fish_lotter_fail",
     [](Room& room, const Value& reply) {
       if (!room.ownSeat() || reply["seat"] != room.ownSeat()->seat) return;
       jackpot::set(reply["fishNum"].toInt(), reply["credits"].toInt());
       if (auto* popup = getPopup<LotteryPopup>("popupphonecharge")) popup->fail();
     }},
    {"KVOR_GOLD_FISH_CLEAR",  // a new day has begun
     [](Room&, const Value&) { jackpot::set(0, jackpot::credits()); }},
});

}  // namespace
