/*
 * Keeps the nodes of the four seats in step with the records of the room. New and changed players
 * both go through showSeat(), which builds gun and wallet on first use and then only refreshes the
 * gun; clearSeat() drops both again. A null `gun` therefore marks a seat that still has to be
 * built. Running props are counted down here too, and their end is announced through the same
 * signal that redraws the seats.
 */
#include "module/kelpora/script/guns/Guns.h"

#include "engine/layout/Layout.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/guns/CannonLevel.h"
#include "module/kelpora/script/guns/Gun.h"
#include "module/kelpora/script/guns/Wallet.h"
#include "module/kelpora/script/utils/Elapsed.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/Amounts.h"
#include "module/public/script/utils/ScreenFit.h"

Guns::Guns(Room& room) : room_(room) {
  for (int seatNumber = 0; seatNumber < int(seats_.size()); ++seatNumber) {
    Node& emptySeat = addChild(loadLayout("kelpora/res/guns/EmptySeat.csb"));
    emptySeat.setPosition(room.fieldView.inFrontOf(seatNumber, 40));
    seats_[size_t(seatNumber)].emptySeat = Ref(&emptySeat);
    // Covers players who sat down before the signals below were connected.
    if (const SeatRecord* player = room.seat(seatNumber); player && player->hasFullRecord)
      showSeat(*player);
  }
  room.playerSeated.connect(this, [this](const SeatRecord& player) { showSeat(player); });
  room.seatChanged.connect(this, [this](const SeatRecord& player) { showSeat(player); });
  room.playerLeft.connect(this, [this](int seatNumber) { clearSeat(seatNumber); });
  scheduleUpdate([this, elapsed = Elapsed()](double) mutable { countDownProps(elapsed()); });
}

void Guns::countDownProps(double seconds) {
  for (SeatRecord& player : room_.roomData.seats) {
    // The time is reduced only while a prop runs. With 0.02 seconds left and 0.05 passed, the
    // result is -0.03 and the prop ends.
    if (!player.runningPropId || (player.propSecondsLeft -= seconds) > 0) continue;
    // Must be cleared before the signal, because listeners read it: Gun::show() then removes the
    // circle and picks the barrels for no prop. It also keeps the end from being reported again in
    // the next frame.
    player.runningPropId = 0;
    room_.seatChanged(player);
  }
}

void Guns::showSeat(const SeatRecord& player) {
  if (!player.hasFullRecord) return;  // the server hasn't sent the player's record yet
  // These names refer to the entry in `seats_`, so assigning to them fills the seat.
  auto& [gun, wallet, emptySeat] = seats_.at(size_t(player.seatNumber));
  if (!gun) {
    const bool isAtBottom = room_.fieldView.isAtBottom(player.seatNumber);
    gun = make<Gun>(isAtBottom);
    gun->setPosition(room_.fieldView.gunFoot(player.seatNumber));
    addChild(gun, 0, player.isSelf ? "OwnGun" : "Gun");
    gun->showTitle(player);
    // Points from the corner into the field: {1, 1} at the bottom left, {-1, -1} at the top right.
    const Vec2 inwardDirection{room_.fieldView.isLeft(player.seatNumber) ? 1.f : -1.f,
                               isAtBottom ? 1.f : -1.f};
    wallet = make<Wallet>(player, inwardDirection, room_.zone.shotsCostCoins);
    wallet->setPosition(walletPosition(player.seatNumber));
    addChild(wallet, 0, player.isSelf ? "OwnWallet" : "Wallet");
    // Done only when the seat is built; doing it at each refresh would connect the listeners
    // again.
    if (player.isSelf) connectOwnSeat(*gun, *wallet);
    // Keeps the number instead of the record and looks the player up at the time of the tap.
    Parts(*wallet).click("iv_frame", SoundCue::Open, [this, seatNumber = player.seatNumber] {
      if (SeatRecord* tappedSeat = room_.seat(seatNumber)) avatarTapped(*tappedSeat);
    });
  }
  emptySeat->setVisible(false);
  gun->show(player, room_.zone.hasFixedCannonLevel ? 1 : player.cannonLevel);
  // Has to follow show(), which sets the number of barrels.
  if (player.isSelf && !room_.zone.hasFixedCannonLevel)
    for (const char* button : {"Button_less", "Button_more"})  // hidden if it has several barrels
      Parts(*gun).setShown(button, gun->barrelCount() == 1);
}

void Guns::connectOwnSeat(Gun& gun, Wallet& wallet) {
  if (room_.zone.hasNewcomerExtras && data().switches.isOn("CouponYuan")) {
    const auto showCouponValue = [walletParts = Parts(wallet)] {
      walletParts.setText("Text_coupon",
                          yuanBalanceText(data().player.displayedCount(Grow::COUPON)), 82);
    };
    Parts(wallet).setShown("Row_coupon", true);
    // The signal reports later changes only, so the first value is set by hand.
    showCouponValue();
    // Registered under the wallet, which clearSeat() can drop while Guns lives on.
    data().player.changed.connect(&wallet, [showCouponValue](int id) {
      if (id == Grow::COUPON) showCouponValue();
    });
  }
  const Parts parts(gun);
  parts.setShown("Panel_own", true);
  parts.click("Panel_own", SoundCue::Open, [this, &gun] {
    gun.animateTap();
    ownGunTapped();
  });
  parts.click("Button_less", SoundCue::None, [this] { lowerCannonLevel(room_); });
  parts.click("Button_more", SoundCue::None, [this] { raiseCannonLevel(room_); });
}

void Guns::clearSeat(int seatNumber) {
  auto& [gun, wallet, emptySeat] = seats_.at(size_t(seatNumber));
  if (gun) gun->removeFromParent();
  if (wallet) wallet->removeFromParent();
  // Null makes showSeat() build a new gun and wallet for the next player here.
  gun = nullptr;
  wallet = nullptr;
  emptySeat->setVisible(true);
}

Gun* Guns::gun(int seatNumber) const {
  return seatNumber < 0 ? nullptr
                        : seats_.at(size_t(seatNumber)).gun.get();  // -1 if the player has left
}

void Guns::showShot(int seatNumber, float degrees, size_t barrelIndex) {
  if (Gun* gun = this->gun(seatNumber)) {
    // Turning comes first, because showRecoil() uses the current angle to decide which button
    // fades.
    gun->turnTo(degrees, barrelIndex);
    gun->showRecoil(barrelIndex);
  }
}

Vec2 Guns::walletPosition(int seatNumber) const {
  const Vec2 inset = IPhoneXMore() ? Vec2{5, 10} : Vec2{};
  const float x = 120 + inset.x;
  // With the inset, x is 125 on the left and the field's width minus 125 on the right, and the
  // distance from the edge grows from 42 to 52.
  return {room_.fieldView.isLeft(seatNumber) ? x : FieldView::kFieldSize.width - x,
          room_.fieldView.inFrontOf(seatNumber, 42 + inset.y).y};
}

Vec2 Guns::coinIconPosition(int seatNumber) const {
  return walletPosition(seatNumber) + Vec2{-29, 0} +
         room_.fieldView.directionToMiddle(seatNumber) * 16;
}

void Guns::showWonCoins(int seatNumber, int64_t coins) {
  // Expects a seat number from 0 to 3. Coins for a seat without a wallet are ignored.
  if (auto& wallet = seats_.at(size_t(seatNumber)).wallet) wallet->showWonCoins(coins);
}

void Guns::toggleAutoFire() {
  const bool hasAutoFireCard = ShopData::isCheckMonthCard() || ShopData::isCheckGoldWeekCard();
  // Switching off needs no card. While an offer is opened instead, `isAutoFireOn` stays false, and
  // GunMenu reads it after the call to decide whether to close.
  if (isAutoFireOn || hasAutoFireCard)
    isAutoFireOn = !isAutoFireOn;
  else if (!ShopData::isFirstChargeDiscount())
    hall().open("showMonthCard");
  else if (ViewBase* offer = hall().open("showPayFirst"))  // then the timed gifts, as after a login
    offer->onClose.connect(&hall(), [] { hall().open("showFixedViews"); });
}

REGISTER_ROOM_PART(Guns, RoomLayer::Seats);
