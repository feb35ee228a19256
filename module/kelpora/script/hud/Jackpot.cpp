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
      {{{"growId", Grow::KVOR_LOTTER_FISH}, {"value", std::min(fish, kFish)}},
       {{"growId", Grow::KVOR_LOTTER_CREDITS}, {"value", std::min(credits, kMostCredits)}}}));
}

const Value& grades() { return tables().lottery["fishLottery"]; }

// Of the reached grades, the one that needs the most credits.
int reached() {
  int64_t most = 0;
  int reached = 0;
  for (const Value& grade : grades()) {
    const int64_t needs = grade["credits"].toInt();
    if (needs > credits() || grade["fish"].toInt() > fish() || needs <= most) continue;
    most = needs;
    reached = int(grade["id"].toInt());
  }
  return reached;
}

bool isNewcomer() {
  constexpr int kKnowsIt = 2;
  return data().player.grow(Grow::KVOR_PLAYER_LV) < kKnowsIt &&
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
                                   .open = ignoreDoubleTap([this] { slide(!isOut_); })});
    part("Image_ring").runAction(repeatForever(rotateBy(2, 360)));
    click("Image_charge", SoundCue::Open, [this] {
      slide(false);
      showPhoneCharge();
    });
    room.caught.connect(this, [this](const Room::Caught& caught) {
      if (!caught.seat.isSelf || !caught.credits) return;
      jackpot::set(jackpot::fish() + 1, jackpot::credits() + caught.credits);
      slide(true);
    });
    data().player.changed.connect(this, [this](int id) {
      if (id == Grow::KVOR_LOTTER_FISH || id == Grow::KVOR_LOTTER_CREDITS) refresh();
    });
    refresh();
    slide(true);
    constexpr double kLook = 4;
    schedule([this] { guide(); }, kLook);
  }

 private:
  void refresh() {
    const int64_t fish = jackpot::fish();
    part<LoadingBar>("LoadingBar_count").setPercent(100.f * float(fish) / float(jackpot::kFish));
    setText("Text_count", std::to_string(fish) + "/" + std::to_string(jackpot::kFish));
    constexpr AmountStyle kFine{10'000, 2, "万", "亿"};
    setText("Text_jackpot", amountText(jackpot::credits(), kFine));
    setShown("Image_ring", fish >= jackpot::kFish);
  }

  // Comes after the guide for unlocking a level, and only once per visit.
  void guide() {
    if (!wasGuided_ && jackpot::fish() >= jackpot::kFish && jackpot::isNewcomer() &&
        KelporaUserDefault::firstUnlock.get(data().player.getPlayerId()))
      wasGuided_ = showGuide(KelporaDef::First_Charges);
  }

  // The bar closes by itself. But for a new player it stays open once he can draw.
  void slide(bool out) {
    constexpr double kSlide = 0.2, kStays = 4;
    constexpr int kFolding = 1;
    stopActionByTag(kFolding);
    const bool closesItself = jackpot::fish() < jackpot::kFish || !jackpot::isNewcomer();
    if (out && closesItself)
      runAction(sequence(wait(kStays), call([this] { slide(false); })), kFolding);
    if (std::exchange(isOut_, out) == out) return;
    Node& bar = part("Image_charge");
    bar.stopAllActions();
    if (out) {
      bar.setScaleX(0.01f);
      bar.runAction(sequence(show(), scaleTo(kSlide, 1, 1)));
    } else {
      bar.runAction(sequence(scaleTo(kSlide, 0.01f, 1), hide()));
    }
  }

  bool isOut_ = false, wasGuided_ = false;
};
REGISTER_ROOM_PART(Jackpot, RoomLayer::Hud);

// The player gets the prize immediately, but it is hidden until the returned Hold is released.
Hold pay(Room& room, SeatRecord& seat, int item, int64_t count) {
  if (item != Grow::GOLD) return seat.addWonItem(item, count);
  room.addGold(seat, count);
  return seat.purse().hold(count);
}

const bool draws = Room::addHandlers({
    {"fish_lotter",
     [](Room& room, SeatRecord& seat, const Value& reply) {
       const int item = int(reply["awardGrowId"].toInt());
       const int64_t count = reply["awardGrowCnt"].toInt();
       Hold prize = pay(room, seat, item, count);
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
