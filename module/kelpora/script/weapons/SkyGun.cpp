#include "module/kelpora/script/weapons/SkyGun.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/action/Actions.h"
#include "engine/layout/Layout.h"
#include "module/kelpora/script/catches/BlackHole.h"
#include "module/kelpora/script/coins/Coins.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/guns/Gun.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/guns/Trigger.h"
#include "module/kelpora/script/utils/Units.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"
#include "module/kelpora/script/weapons/Pickup.h"
#include "module/sdk/pb/Cmd.h"

namespace {

using Weapon = SeatRecord::Weapon;

constexpr double kMaxHeldSeconds = 300;  // in case the server never ends it
constexpr double kReplyTimeout = 10;     // until the gun is removed if the server refuses the shot
// Seconds after the shot until the shell leaves, and until the gun is removed.
constexpr double kShellDelay = 0.6, kRemoveDelay = 3;

// The server's points count from the lower edge of the area that the shooter sees.
Vec2 toServer(const FieldView& fieldView, Vec2 point) {
  point.y = std::max(point.y + fieldView.offsetY(), 50.f) - fieldView.offsetY();
  return fieldView.toScreen(point) + Vec2{0, fieldView.offsetY()};
}
Vec2 fromServer(const FieldView& fieldView, const Value& shot) {
  return fieldView.toScreen(pointOf(shot) - Vec2{0, fieldView.offsetY()});
}

// Aims the player's own sky gun at the point where his finger leaves the sea. The request is
// repeated until the server accepts it. If it never does, the gun no longer exists there and is
// removed here, even while the finger is still aiming.
class Aim : public Node {
 public:
  Aim(Room& room, const Weapon& gun) : room_(room), gun_(gun) {
    Node& prompt = addChild(loadLayout("kelpora/res/weapons/Prompt.csb"));
    prompt.setPosition(room.fieldView.inFrontOf(room.ownSeat()->seat, 300));
    prompt.child("Text_prompt").runAction(repeatForever(sequence(fadeOut(0.5), fadeIn(0.5))));
    Trigger& trigger = *room.part<Trigger>();
    trigger.touched.connect(this, [this, &prompt] {
      if (isHeld()) prompt.setVisible(false);
      goal_.reset();
      aimsOther_ = room_.part<HeldWeapons>()->aimed() != HeldWeapons::AimKind::Nothing;
    });
    trigger.lifted.connect(this, [this](Vec2 goal) {
      if (!aimsOther_ && isHeld()) goal_ = goal;
    });
    scheduleUpdate([this](double seconds) { tryToShoot(seconds); });
  }

 private:
  bool isHeld() const { return room_.ownSeat() && room_.ownSeat()->weapon.is(gun_); }

  void tryToShoot(double seconds) {
    secondsSinceRequest_ += seconds;
    if (!isHeld() || (!goal_ && !waitedSeconds_)) return;
    SeatRecord& ownSeat = *room_.ownSeat();
    if ((waitedSeconds_ += seconds) > kReplyTimeout)
      return room_.part<HeldWeapons>()->disarm(ownSeat, gun_);
    if (!goal_ || secondsSinceRequest_ < ownSeat.fireInterval()) return;
    secondsSinceRequest_ = 0;
    const Vec2 to = toServer(room_.fieldView, *goal_) * 100;
    cmd("fish_starry_sky_shoot",
        {{"starrySkyId", gun_.id}, {"x", std::lround(to.x)}, {"y", std::lround(to.y)}});
  }

  Room& room_;
  const Weapon gun_;
  std::optional<Vec2> goal_;
  bool aimsOther_ = false;  // the touch aims something else, such as a torpedo
  double secondsSinceRequest_ = 1, waitedSeconds_ = 0;
};

void arm(Room& room, SeatRecord& seat, const Value& prize) {
  if (prize["residueTime"].toInt() < 1) return;
  const Weapon gun{
      .kind = Weapon::SkyGun, .id = prize["starrySkyId"].toInt(), .secondsLeft = kMaxHeldSeconds};
  room.part<HeldWeapons>()->arm(seat, gun, [&](Node& node) {
    if (seat.isSelf) node.addChild(make<Aim>(room, gun));
  });
}

// The win is held back from the shot until its coins land, however long the shell flies.
void shoot(Room& room, SeatRecord& seat, const Value& shot) {
  const int64_t times = shot["starrySkyMulti"].toInt();
  auto win = std::make_shared<Hold>(seat.purse().hold(shot["bulletLevel"].toInt() * times));
  room.seatChanged(seat);
  HeldWeapons& weapons = *room.part<HeldWeapons>();
  weapons.endFlight(seat.seat, Weapon::SkyGun);
  weapons.fire(
      seat,
      {.kind = Weapon::SkyGun, .id = shot["starrySkyId"].toInt(), .secondsLeft = kRemoveDelay});

  const Vec2 goal = fromServer(room.fieldView, shot);
  Vec2 aimPoint = goal;
  if (seat.isSelf) aimPoint.y = std::max(aimPoint.y, room.fieldView.center(seat.seat).y);
  const float degrees = room.fieldView.gunAngle(seat.seat, aimPoint);
  if (Gun* gun = room.part<Guns>()->gun(seat.seat)) gun->turn(degrees);

  const auto swallow = [&room, goal, shot, times, seat = seat.seat, win] {
    openHole(room, "starHole", goal, shot["fishId"], [&room, goal, times, seat, win] {
      if (!win->hasPurse()) return;
      showEffect("bigKill", *room.part<Coins>(), goal);
      room.part<Coins>()->burst(goal, seat, std::move(*win), int(times));
    });
  };
  constexpr float kSpeed = 700;
  const Vec2 from = room.fieldView.muzzle(seat.seat, degrees);
  const double flightSeconds = from.distance(goal) / kSpeed - secondsOf(shot["shootTime"]);
  Node& shell = showEffect("skyShell", weapons, from);
  shell.setVisible(false);
  shell.setRotation(90 - room.fieldView.gunAngle(seat.seat, goal));
  shell.runAction(
      sequence(wait(kShellDelay), show(), moveTo(std::max(flightSeconds, 0.), goal),
               call([&weapons, goal, swallow] { showEffect("skyHit", weapons, goal, swallow); }),
               removeSelf()));
}

const bool skyGun = Room::addHandlers({
    {"fish_starry_sky_sync",
     [](Room& room, SeatRecord& seat, const Value& message) { arm(room, seat, message); }},
    // After a refusal there is nothing to do: Aim repeats the request, and a gun that has shot ends
    // by itself.
    {"fish_starry_sky_shoot",
     [](Room& room, const Value& shot) {
       if (shot["failId"].toInt() != 0) return;
       if (SeatRecord* seat = room.updateSeat(shot)) shoot(room, *seat, shot);
     }},
});

}  // namespace

void winSkyGun(Room& room, SeatRecord& seat, const Value& prize) {
  if (prize["residueTime"].toInt() <= 0) return;
  auto gun = make<Skeleton>(tables().resources.figure("jkxkp_fashe"));
  gun->setRotation(room.fieldView.isBelow(seat.seat) ? 0 : 180);
  room.part<HeldWeapons>()->setFlight(seat.seat, Weapon::SkyGun, *gun);
  flyToHand(room, seat, gun, FieldView::kMiddle - room.fieldView.toMiddle(seat.seat) * 150,
            room.fieldView.foot(seat.seat), 0,
            [&room, prize](SeatRecord& seat) { arm(room, seat, prize); });
}
