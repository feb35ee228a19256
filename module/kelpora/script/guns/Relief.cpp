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
  scheduleUpdate([this](double) { updateOffer(); });
}

void Relief::offerIfNeeded(const SeatRecord& ownSeat) {
  // Coins that are still flying to him count, too.
  if (ownSeat.purse().amount() < ownSeat.shotCost(ownSeat.runningProp)) showReliefOffer(ownSeat);
}

void Relief::showReliefOffer(const SeatRecord& ownSeat) {
  constexpr double kMinRepeatSeconds = 10;
  if (!getChildren().empty() || steadySeconds() < nextOfferAt_) return;
  nextOfferAt_ = steadySeconds() + kMinRepeatSeconds;
  const int64_t remaining = data().player.grow(Grow::RELIEF_CNT);
  if (remaining <= 0) {
    showPopup("lackofgold");
    return;
  }
  coinsAtOffer_ = ownSeat.purse().amount();
  costAtOffer_ = ownSeat.shotCost(ownSeat.runningProp);
  wasAutoFiring_ |= std::exchange(room_.part<Guns>()->autoFire, false);
  const Value& gold = data().csv.getMember(int(data().player.grow(Grow::VIP)))["goldnumber"];
  Node& button = addChild(loadLayout("kelpora/res/guns/Relief.csb"));
  button.setPosition(room_.fieldView.inFrontOf(ownSeat.seat, 290));
  const Parts parts(button);
  parts.setText("Text_gold", "金币X" + gold.toText());
  parts.setText("Text_left", "免费领取" + std::to_string(remaining) + "/3");
  parts.click("Button_relief", [this] {
    cmd("get_relief_fund", {{"gameId", Kelpora::kId}});
    removeAllChildren();
  });
}

void Relief::requestCoins() {
  constexpr double kMinRepeatSeconds = 10;
  if (steadySeconds() < nextRequestAt_) return;
  nextRequestAt_ = steadySeconds() + kMinRepeatSeconds;
  cmd("kvor_sync");
}

// The server's total may be lower than the coins here. So the offer ends only if he has more coins
// than before, or if a shot costs less.
void Relief::updateOffer() {
  constexpr double kNextOfferDelay = 0.5;
  const SeatRecord* ownSeat = room_.ownSeat();
  if (!costAtOffer_ || !ownSeat) return;
  const int64_t coins = ownSeat->purse().amount(), cost = ownSeat->shotCost(ownSeat->runningProp);
  if (coins < cost || (coins <= coinsAtOffer_ && cost >= costAtOffer_)) {
    // A lower total has arrived: compare with that now.
    coinsAtOffer_ = std::min(coinsAtOffer_, coins);
    return;
  }
  removeAllChildren();
  costAtOffer_ = 0;
  nextOfferAt_ = steadySeconds() + kNextOfferDelay;  // he may soon need another offer
  if (std::exchange(wasAutoFiring_, false) && !ownSeat->weapon) room_.part<Guns>()->autoFire = true;
}

REGISTER_ROOM_PART(Relief, RoomLayer::Seats);

static const bool relief = Room::addHandlers({
    {"kvor_bullet_create_fail",
     [](Room& room, const Value& notice) {
       constexpr int kNoReason = 0, kTooFewCoins = 2;
       const int64_t reason = notice["failType"].toInt();
       if (reason == kNoReason || reason == kTooFewCoins) room.part<Relief>()->requestCoins();
       if (reason == kTooFewCoins && room.ownSeat())
         room.part<Relief>()->showReliefOffer(*room.ownSeat());
     }},
    {"get_relief_fund",
     [](Room& room, const Value& reply) {
       const int64_t playerId = reply["playerId"].toInt();
       const SeatRecord* seat =
           playerId ? room.roomData.getPlayerInfoByUserId(playerId) : room.ownSeat();
       const int64_t gold = reply["addGold"].toInt();
       if (!seat || gold <= 0) return;
       room.part<Guns>()->showWin(seat->seat, gold);
       if (seat->isSelf) newTip("获得救济金" + std::to_string(gold) + "金币");
     }},
});
