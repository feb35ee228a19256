#include "module/kelpora/script/guns/Relief.h"

#include "engine/core/Clock.h"
#include "engine/layout/Layout.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Cmd.h"

Relief::Relief(Room& room) : room_(room) {
  scheduleUpdate([this](double) { withdraw(); });
}

void Relief::offer(const SeatRecord& own) {
  // Coins that are still flying to him count, too.
  if (own.purse().count() < own.shotCost(own.runningProp)) showReliefOffer(own);
}

void Relief::showReliefOffer(const SeatRecord& own) {
  constexpr double kPause = 10;
  if (!getChildren().empty() || steadySeconds() < next_) return;
  next_ = steadySeconds() + kPause;
  const int64_t left = data().player.grow(Grow::RELIEF_CNT);
  if (left <= 0) {
    showPopup("lackofgold");
    return;
  }
  poorWith_ = own.purse().count();
  poorFor_ = own.shotCost(own.runningProp);
  firedByItself_ |= std::exchange(room_.part<Guns>()->autoFire, false);
  const Value& gold = data().csv.getMember(int(data().player.grow(Grow::VIP)))["goldnumber"];
  Node& button = addChild(loadLayout("kelpora/res/guns/Relief.csb"));
  button.setPosition(room_.fieldView.inFrontOf(own.seat, 290));
  const Parts parts(button);
  parts.setText("Text_gold", "金币X" + gold.toText());
  parts.setText("Text_left", "免费领取" + std::to_string(left) + "/3");
  parts.click("Button_relief", [this] {
    cmd("get_relief_fund", {{"gameId", Kelpora::kId}});
    removeAllChildren();
  });
}

void Relief::requestCoins() {
  constexpr double kPause = 10;
  if (steadySeconds() < nextCount_) return;
  nextCount_ = steadySeconds() + kPause;
  cmd("kvor_sync");
}

// The server's total may be lower than the coins here. So the offer ends only if he has more coins
// than before, or if a shot costs less.
void Relief::withdraw() {
  constexpr double kMoment = 0.5;
  const SeatRecord* own = room_.ownSeat();
  if (!poorFor_ || !own) return;
  const int64_t coins = own->purse().count(), cost = own->shotCost(own->runningProp);
  if (coins < cost || (coins <= poorWith_ && cost >= poorFor_)) {
    poorWith_ = std::min(poorWith_, coins);  // a lower total has arrived: compare with that now
    return;
  }
  removeAllChildren();
  poorFor_ = 0;
  next_ = steadySeconds() + kMoment;  // he may soon need another offer
  if (std::exchange(firedByItself_, false) && !own->weapon) room_.part<Guns>()->autoFire = true;
}

REGISTER_ROOM_PART(Relief, RoomLayer::Seats);

static const bool relief = Room::addHandlers({
    {"kvor_bullet_create_fail",
     [](Room& room, const Value& refused) {
       constexpr int kNoReason = 0, kTooFewCoins = 2;
       const int64_t why = refused["failType"].toInt();
       if (why == kNoReason || why == kTooFewCoins) room.part<Relief>()->requestCoins();
       if (why == kTooFewCoins && room.ownSeat())
         room.part<Relief>()->showReliefOffer(*room.ownSeat());
     }},
    {"get_relief_fund",
     [](Room& room, const Value& relief) {
       const int64_t who = relief["playerId"].toInt();
       const SeatRecord* seat = who ? room.roomData.getPlayerInfoByUserId(who) : room.ownSeat();
       const int64_t gold = relief["addGold"].toInt();
       if (!seat || gold <= 0) return;
       room.part<Guns>()->showWin(seat->seat, gold);
       if (seat->isSelf) newTip("获得救济金" + std::to_string(gold) + "金币");
     }},
});
