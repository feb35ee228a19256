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

constexpr double kLongest = 300;  // s until it is removed, in case the server never ends it
constexpr double kPatience = 10;  // s until the gun is removed if the server refuses the shot
// Seconds after the shot until the shell leaves, and until the gun is removed.
constexpr double kLeaves = 0.6, kIsDone = 3;

// The server's points count from the lower edge of the area that the shooter sees.
Vec2 toServer(const FieldView& sight, Vec2 at) {
  at.y = std::max(at.y + sight.shift(), 50.f) - sight.shift();
  return sight.toScreen(at) + Vec2{0, sight.shift()};
}
Vec2 fromServer(const FieldView& sight, const Value& shot) {
  return sight.toScreen(pointOf(shot) - Vec2{0, sight.shift()});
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
      if (isInHand()) prompt.setVisible(false);
      at_.reset();
      isOther_ = room_.part<HeldWeapons>()->aimed() != HeldWeapons::AimKind::Nothing;
    });
    trigger.lifted.connect(this, [this](Vec2 at) {
      if (!isOther_ && isInHand()) at_ = at;
    });
    scheduleUpdate([this](double seconds) { tryToShoot(seconds); });
  }

 private:
  bool isInHand() const { return room_.ownSeat() && room_.ownSeat()->weapon.is(gun_); }

  void tryToShoot(double seconds) {
    since_ += seconds;
    if (!isInHand() || (!at_ && !waited_)) return;
    SeatRecord& own = *room_.ownSeat();
    if ((waited_ += seconds) > kPatience) return room_.part<HeldWeapons>()->disarm(own, gun_);
    if (!at_ || since_ < own.fireInterval()) return;
    since_ = 0;
    const Vec2 to = toServer(room_.fieldView, *at_) * 100;
    cmd("fish_starry_sky_shoot",
        {{"starrySkyId", gun_.id}, {"x", std::lround(to.x)}, {"y", std::lround(to.y)}});
  }

  Room& room_;
  const Weapon gun_;
  std::optional<Vec2> at_;
  bool isOther_ = false;  // the touch aims something else, such as a torpedo
  double since_ = 1, waited_ = 0;
};

void arm(Room& room, SeatRecord& seat, const Value& won) {
  if (won["residueTime"].toInt() < 1) return;
  const Weapon gun{.kind = Weapon::SkyGun, .id = won["starrySkyId"].toInt(), .seconds = kLongest};
  room.part<HeldWeapons>()->arm(seat, gun, [&](Node& held) {
    if (seat.isSelf) held.addChild(make<Aim>(room, gun));
  });
}

// The win is held back from the shot until its coins land, however long the shell flies.
void shoot(Room& room, SeatRecord& seat, const Value& shot) {
  const int64_t times = shot["starrySkyMulti"].toInt();
  auto win = std::make_shared<Hold>(seat.purse().hold(shot["bulletLevel"].toInt() * times));
  room.seatChanged(seat);
  HeldWeapons& hand = *room.part<HeldWeapons>();
  hand.endFlight(seat.seat, Weapon::SkyGun);
  hand.fire(seat, {.kind = Weapon::SkyGun, .id = shot["starrySkyId"].toInt(), .seconds = kIsDone});

  const Vec2 goal = fromServer(room.fieldView, shot);
  Vec2 aim = goal;
  if (seat.isSelf) aim.y = std::max(aim.y, room.fieldView.center(seat.seat).y);
  const float degrees = room.fieldView.aim(seat.seat, aim);
  if (Gun* gun = room.part<Guns>()->gun(seat.seat)) gun->turn(degrees);

  const auto swallow = [&room, goal, shot, times, seat = seat.seat, win] {
    openHole(room, "starHole", goal, shot["fishId"], [&room, goal, times, seat, win] {
      if (!win->matters()) return;
      showEffect("bigKill", *room.part<Coins>(), goal);
      room.part<Coins>()->burst(goal, seat, std::move(*win), int(times));
    });
  };
  constexpr float kSpeed = 700;
  const Vec2 from = room.fieldView.muzzle(seat.seat, degrees);
  const double flight = from.distance(goal) / kSpeed - secondsOf(shot["shootTime"]);
  Node& shell = showEffect("skyShell", hand, from);
  shell.setVisible(false);
  shell.setRotation(90 - room.fieldView.aim(seat.seat, goal));
  shell.runAction(sequence(
      wait(kLeaves), show(), moveTo(std::max(flight, 0.), goal),
      call([&hand, goal, swallow] { showEffect("skyHit", hand, goal, swallow); }), removeSelf()));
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

void winSkyGun(Room& room, SeatRecord& seat, const Value& won) {
  if (won["residueTime"].toInt() <= 0) return;
  auto gun = make<Skeleton>(tables().resources.figure("jkxkp_fashe"));
  gun->setRotation(room.fieldView.isBelow(seat.seat) ? 0 : 180);
  room.part<HeldWeapons>()->setFlight(seat.seat, Weapon::SkyGun, *gun);
  flyToHand(room, seat, gun, FieldView::kMiddle - room.fieldView.toMiddle(seat.seat) * 150,
            room.fieldView.foot(seat.seat), 0,
            [&room, won](SeatRecord& seat) { arm(room, seat, won); });
}
