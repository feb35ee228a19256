#include "module/kelpora/script/guns/Guns.h"

#include "engine/layout/Layout.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/YuanMark.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/guns/CannonLevel.h"
#include "module/kelpora/script/guns/Gun.h"
#include "module/kelpora/script/guns/Wallet.h"
#include "module/kelpora/script/room/Elapsed.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/ScreenFit.h"

Guns::Guns(Room& room) : room_(room) {
  for (int seat = 0; seat < int(seats_.size()); ++seat) {
    Node& emptySeat = addChild(loadLayout("kelpora/res/guns/EmptySeat.csb"));
    emptySeat.setPosition(room.fieldView.inFrontOf(seat, 40));
    seats_[size_t(seat)].emptySeat = Ref(&emptySeat);
    if (const SeatRecord* player = room.seat(seat); player && player->entered) show(*player);
  }
  room.playerSeated.connect(this, [this](const SeatRecord& player) { show(player); });
  room.seatChanged.connect(this, [this](const SeatRecord& player) { show(player); });
  room.playerLeft.connect(this, [this](int seat) { clear(seat); });
  scheduleUpdate([this, elapsed = Elapsed()](double) mutable { updateProps(elapsed()); });
}

void Guns::updateProps(double seconds) {
  for (SeatRecord& player : room_.roomData.seats) {
    if (!player.runningProp || (player.propSecondsLeft -= seconds) > 0) continue;
    player.runningProp = 0;
    room_.seatChanged(player);
  }
}

void Guns::show(const SeatRecord& player) {
  if (!player.entered) return;  // the server hasn't sent the player's record yet
  auto& [gun, wallet, emptySeat] = seats_.at(size_t(player.seat));
  if (!gun) {
    const bool isBelow = room_.fieldView.isBelow(player.seat);
    gun = make<Gun>(isBelow);
    gun->setPosition(room_.fieldView.foot(player.seat));
    addChild(gun, 0, player.isSelf ? "OwnGun" : "Gun");
    gun->showTitle(player);
    const Vec2 toMiddle{room_.fieldView.isLeft(player.seat) ? 1.f : -1.f, isBelow ? 1.f : -1.f};
    wallet = make<Wallet>(player, toMiddle, room_.zone.coinCheck);
    wallet->setPosition(pursePosition(player.seat));
    addChild(wallet, 0, player.isSelf ? "OwnWallet" : "Wallet");
    if (player.isSelf) connectOwnSeat(*gun, *wallet);
    Parts(*wallet).click("iv_frame", SoundCue::Open, [this, seat = player.seat] {
      if (SeatRecord* tapped = room_.seat(seat)) avatarTapped(*tapped);
    });
  }
  emptySeat->setVisible(false);
  gun->show(player, room_.zone.fixedLevel ? 1 : player.cannonLevel);
}

void Guns::connectOwnSeat(Gun& gun, Wallet& wallet) {
  if (room_.zone.newcomerExtras) {
    const auto showCoupons = [&wallet] {
      if (Node* oldMark = wallet.findChild("yuan")) oldMark->removeFromParent();
      createYuanMark(wallet, {20, 55}, data().player.displayedCount(Grow::COUPON));
    };
    showCoupons();
    data().player.changed.connect(&wallet, [showCoupons](int id) {
      if (id == Grow::COUPON) showCoupons();
    });
  }
  const Parts parts(gun);
  parts.setShown("Panel_own", true);
  parts.click("Panel_own", SoundCue::Open, [this, &gun] {
    gun.animateTap();
    ownGunTapped();
  });
  if (room_.zone.fixedLevel) return;
  for (const char* button : {"Button_less", "Button_more"}) parts.setShown(button, true);
  parts.click("Button_less", SoundCue::None, [this] { lowerLevel(room_); });
  parts.click("Button_more", SoundCue::None, [this] { raiseLevel(room_); });
}

void Guns::clear(int seat) {
  auto& [gun, wallet, emptySeat] = seats_.at(size_t(seat));
  if (gun) gun->removeFromParent();
  if (wallet) wallet->removeFromParent();
  gun = nullptr;
  wallet = nullptr;
  emptySeat->setVisible(true);
}

Gun* Guns::gun(int seat) const {
  return seat < 0 ? nullptr : seats_.at(size_t(seat)).gun.get();  // -1 if the player has left
}

void Guns::showShot(int seat, float degrees, size_t barrel) {
  if (Gun* gun = this->gun(seat)) {
    gun->turn(degrees, barrel);
    gun->kick(barrel);
  }
}

Vec2 Guns::pursePosition(int seat) const {
  const Vec2 inset = IPhoneXMore() ? Vec2{5, 10} : Vec2{};
  const float x = 120 + inset.x;
  return {room_.fieldView.isLeft(seat) ? x : FieldView::kField.width - x,
          room_.fieldView.inFrontOf(seat, 42 + inset.y).y};
}

Vec2 Guns::coinIconPosition(int seat) const {
  return pursePosition(seat) + Vec2{-29, 0} + room_.fieldView.toMiddle(seat) * 16;
}

void Guns::showWin(int seat, int64_t coins) {
  if (auto& wallet = seats_.at(size_t(seat)).wallet) wallet->showWin(coins);
}

void Guns::toggleAutoFire() {
  const bool hasCard = ShopData::isCheckMonthCard() || ShopData::isCheckGoldWeekCard();
  if (autoFire || hasCard)
    autoFire = !autoFire;
  else
    hall().open(ShopData::isFirstChargeDiscount() ? "showPayFirst" : "showMonthCard");
}

REGISTER_ROOM_PART(Guns, RoomLayer::Seats);
