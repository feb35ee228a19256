/*
 * Offers relief coins and watches each frame for the moment when the player can pay again. An
 * offer starts from offerIfNeeded, which checks the coins known here, or directly from the
 * server's refusal of a shot. showReliefOffer then stores the coins and the shot cost and turns
 * auto-fire off. A costAtOffer_ other than 0 marks the offer as pending, and updateOffer compares
 * with both values until it can end the offer and restore auto-fire.
 */
#include "module/kelpora/script/guns/Relief.h"

#include "engine/core/Clock.h"
#include "engine/layout/Layout.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Cmd.h"

Relief::Relief(Room& room) : room_(room) {
  scheduleUpdate([this](double) { updateOffer(); });
}

void Relief::offerIfNeeded(const SeatRecord& ownSeat) {
  // Coins that are still flying to him count, too.
  if (ownSeat.purse().amount() < ownSeat.shotCost(ownSeat.runningPropId)) showReliefOffer(ownSeat);
}

void Relief::showReliefOffer(const SeatRecord& ownSeat) {
  constexpr double kMinRepeatSeconds = 10;
  if (!getChildren().empty() || steadySeconds() < nextOfferAt_) return;
  // Set before the claims are checked, so that the popup is also limited to once in 10 seconds.
  nextOfferAt_ = steadySeconds() + kMinRepeatSeconds;
  const int64_t claimsLeft = data().player.count(Grow::RELIEF_CNT);
  if (claimsLeft <= 0) {
    showPopup("lackofgold");
    return;
  }
  coinsAtOffer_ = ownSeat.purse().amount();
  costAtOffer_ = ownSeat.shotCost(ownSeat.runningPropId);
  // A second offer can come while the first is still pending, when auto-fire is already off. A
  // plain assignment would then forget that it had been on.
  wasAutoFiring_ |= std::exchange(room_.part<Guns>()->isAutoFireOn, false);
  const Value& reliefGold = data().csv.getMember(int(data().player.count(Grow::VIP)))["goldnumber"];
  Node& button = addChild(loadLayout("kelpora/res/guns/Relief.csb"));
  button.setPosition(room_.fieldView.inFrontOf(ownSeat.seatNumber, 290));
  const Parts parts(button);
  parts.setText("Text_gold", "金币X" + reliefGold.toText());
  parts.setText("Text_left", "免费领取" + std::to_string(claimsLeft) + "/3");
  // A tap removes the button, but costAtOffer_ stays set, so updateOffer goes on waiting for the
  // coins.
  parts.click("Button_relief", [this] {
    cmd("get_relief_fund", {{"gameId", Kelpora::kId}});
    removeAllChildren();
  });
}

void Relief::requestCoinBalance() {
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
  const int64_t coins = ownSeat->purse().amount(), cost = ownSeat->shotCost(ownSeat->runningPropId);
  // Example: the offer came at 80 coins and a cost of 50, because the server knew of fewer. It
  // stays at 80. A total of 20 becomes the new base, and a later 60 ends the offer, being above 20
  // and enough for a shot.
  if (coins < cost || (coins <= coinsAtOffer_ && cost >= costAtOffer_)) {
    // A lower total has arrived: compare with that now.
    coinsAtOffer_ = std::min(coinsAtOffer_, coins);
    return;
  }
  removeAllChildren();
  costAtOffer_ = 0;
  // This replaces the 10 seconds set when the offer was shown.
  nextOfferAt_ = steadySeconds() + kNextOfferDelay;  // he may soon need another offer
  // The exchange comes first, so the flag is cleared even if a special weapon prevents auto-fire
  // from continuing.
  if (std::exchange(wasAutoFiring_, false) && !ownSeat->specialWeapon)
    room_.part<Guns>()->isAutoFireOn = true;
}

REGISTER_ROOM_PART(Relief, RoomLayer::Seats);

static const bool areHandlersAdded = Room::addHandlers({
    {"kvor_bullet_create_fail",
     [](Room& room, const Value& notice) {
       constexpr int kNoReasonCode = 0, kTooFewCoinsCode = 2;
       const int64_t reasonCode = notice["failType"].toInt();
       if (reasonCode == kNoReasonCode || reasonCode == kTooFewCoinsCode)
         room.part<Relief>()->requestCoinBalance();
       // Shows the offer without comparing the coins here with the cost, because the server's
       // count decides.
       if (reasonCode == kTooFewCoinsCode && room.ownSeat())
         room.part<Relief>()->showReliefOffer(*room.ownSeat());
     }},
    {"get_relief_fund",
     [](Room& room, const Value& reply) {
       const int64_t playerId = reply["playerId"].toInt();
       // A playerId of 0 stands for the player's own seat.
       const SeatRecord* seat =
           playerId ? room.roomData.getPlayerInfoByUserId(playerId) : room.ownSeat();
       const int64_t gold = reply["addGold"].toInt();
       if (!seat || gold <= 0) return;
       room.part<Guns>()->showWonCoins(seat->seatNumber, gold);
       if (seat->isSelf) newTip("获得救济金" + std::to_string(gold) + "金币", 3);
     }},
});
