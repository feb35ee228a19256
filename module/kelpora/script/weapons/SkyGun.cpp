#include "module/kelpora/script/weapons/SkyGun.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/layout/Layout.h"
#include "engine/node/Actions.h"
#include "module/kelpora/script/catches/BlackHole.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/guns/Gun.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/guns/Trigger.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/utils/Units.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"
#include "module/kelpora/script/weapons/Pickup.h"
#include "module/kelpora/script/wins/Coins.h"
#include "module/sdk/pb/Cmd.h"

namespace {

using Weapon = SeatRecord::Weapon;

constexpr double kMaxHeldSeconds = 300;  // in case the server never ends it
constexpr double kReplyTimeout = 10;     // until the gun is removed if the server refuses the shot
// Seconds after the shot until the projectile leaves, and until the gun is removed.
constexpr double kProjectileDelay = 0.6, kRemoveDelay = 3;

// The server's points count from the lower edge of the area that the shooter sees.
Vec2 toServerPoint(const FieldView& fieldView, Vec2 point) {
  point.y = std::max(point.y + fieldView.fieldNodeY(), 50.f) - fieldView.fieldNodeY();
  return fieldView.flipForOwnSeat(point) + Vec2{0, fieldView.fieldNodeY()};
}
Vec2 goalFromServer(const FieldView& fieldView, const Value& shot) {
  return fieldView.flipForOwnSeat(serverPointOf(shot) - Vec2{0, fieldView.fieldNodeY()});
}

// Aims the player's own sky gun at the point where his finger leaves the sea. The request is
// repeated until the server accepts it. If it never does, the gun no longer exists there and is
// removed here, even while the finger is still aiming.
class SkyGunAim : public Node {
 public:
  SkyGunAim(Room& room, const Weapon& skyGun) : room_(room), skyGun_(skyGun) {
    Node& prompt = addChild(loadLayout("kelpora/res/weapons/Prompt.csb"));
    prompt.setPosition(room.fieldView.inFrontOf(room.ownSeat()->seatNumber, 300));
    prompt.child("Text_prompt").runAction(repeatForever(sequence(fadeOut(0.5), fadeIn(0.5))));
    Trigger& trigger = *room.part<Trigger>();
    trigger.touched.connect(this, [this, &prompt](Vec2) {
      if (hasSkyGun()) prompt.setVisible(false);
      goal_.reset();
      aimsOtherItem_ = room_.part<HeldWeapons>()->aimKind() != HeldWeapons::AimKind::Nothing;
    });
    trigger.fingerLifted.connect(this, [this](Vec2 goal) {
      if (!aimsOtherItem_ && hasSkyGun()) goal_ = goal;
    });
    scheduleUpdate([this](double seconds) { tryToShoot(seconds); });
  }

 private:
  bool hasSkyGun() const {
    return room_.ownSeat() && room_.ownSeat()->specialWeapon.isSame(skyGun_);
  }

  void tryToShoot(double seconds) {
    secondsSinceRequest_ += seconds;
    if (!hasSkyGun() || (!goal_ && !secondsSinceFirstRequest_)) return;
    SeatRecord& ownSeat = *room_.ownSeat();
    if ((secondsSinceFirstRequest_ += seconds) > kReplyTimeout)
      return room_.part<HeldWeapons>()->disarm(ownSeat, skyGun_);
    if (!goal_ || secondsSinceRequest_ < ownSeat.fireInterval()) return;
    secondsSinceRequest_ = 0;
    const Vec2 serverGoal = toServerPoint(room_.fieldView, *goal_) * 100;
    cmd("fish_starry_sky_shoot", {{"starrySkyId", skyGun_.id},
                                  {"x", std::lround(serverGoal.x)},
                                  {"y", std::lround(serverGoal.y)}});
  }

  Room& room_;
  const Weapon skyGun_;
  std::optional<Vec2> goal_;
  bool aimsOtherItem_ = false;  // the touch aims something else, such as a torpedo
  double secondsSinceRequest_ = 1, secondsSinceFirstRequest_ = 0;
};

void armSkyGun(Room& room, SeatRecord& seat, const Value& gunRecord) {
  if (gunRecord["residueTime"].toInt() < 1) return;
  const Weapon skyGun{.kind = Weapon::SkyGun,
                      .id = gunRecord["starrySkyId"].toInt(),
                      .secondsLeft = kMaxHeldSeconds};
  room.part<HeldWeapons>()->arm(seat, skyGun, [&](Node& node) {
    if (seat.isSelf) node.addChild(make<SkyGunAim>(room, skyGun));
  });
}

// The win is held back from the shot until its coins land, however long the projectile flies.
void showShot(Room& room, SeatRecord& seat, const Value& shot) {
  const int64_t multiplier = shot["starrySkyMulti"].toInt();
  auto heldBackWin = std::make_shared<HeldBackWin>(
      seat.purse().holdBack(shot["bulletLevel"].toInt() * multiplier));
  room.seatChanged(seat);
  HeldWeapons& weapons = *room.part<HeldWeapons>();
  weapons.removeWeaponFigure(seat.seatNumber, Weapon::SkyGun);  // if it still flies to the seat
  weapons.setFired(
      seat,
      {.kind = Weapon::SkyGun, .id = shot["starrySkyId"].toInt(), .secondsLeft = kRemoveDelay});

  const Vec2 goal = goalFromServer(room.fieldView, shot);
  Vec2 aimPoint = goal;
  if (seat.isSelf) aimPoint.y = std::max(aimPoint.y, room.fieldView.gunCenter(seat.seatNumber).y);
  const float degrees = room.fieldView.gunAngle(seat.seatNumber, aimPoint);
  if (Gun* gun = room.part<Guns>()->gun(seat.seatNumber)) gun->turnTo(degrees);

  const auto swallowFish = [&room, goal, shot, multiplier, seatNumber = seat.seatNumber,
                            heldBackWin] {
    openBlackHole(
        room, "starHole", goal, shot["fishId"], [&room, goal, multiplier, seatNumber, heldBackWin] {
          if (!heldBackWin->isPurseAlive()) return;
          showEffect("bigKill", *room.part<Coins>(), goal);
          room.part<Coins>()->burst(goal, seatNumber, std::move(*heldBackWin), int(multiplier));
        });
  };
  constexpr float kProjectileSpeed = 700;
  const Vec2 from = room.fieldView.muzzle(seat.seatNumber, degrees);
  const double flightSeconds =
      from.distance(goal) / kProjectileSpeed - secondsFromMillis(shot["shootTime"]);
  Node& projectile = showEffect("skyShell", weapons, from);
  projectile.setVisible(false);
  projectile.setRotation(90 - room.fieldView.gunAngle(seat.seatNumber, goal));
  projectile.runAction(sequence(
      wait(kProjectileDelay), show(), moveTo(std::max(flightSeconds, 0.), goal),
      call([&weapons, goal, swallowFish] { showEffect("skyHit", weapons, goal, swallowFish); }),
      removeSelf()));
}

const bool areHandlersAdded = Room::addHandlers({
    {"fish_starry_sky_sync",
     [](Room& room, SeatRecord& seat, const Value& message) { armSkyGun(room, seat, message); }},
    // After a refusal there is nothing to do: SkyGunAim repeats the request, and a gun that has
    // shot ends by itself.
    {"fish_starry_sky_shoot",
     [](Room& room, const Value& shot) {
       if (shot["failId"].toInt() != 0) return;
       if (SeatRecord* seat = room.updateSeatGold(shot)) showShot(room, *seat, shot);
     }},
});

}  // namespace

void giveSkyGun(Room& room, SeatRecord& seat, const Value& gunRecord) {
  if (gunRecord["residueTime"].toInt() <= 0) return;
  auto gunFigure = make<Skeleton>(tables().resources.figurePath("jkxkp_fashe"));
  gunFigure->setRotation(room.fieldView.isAtBottom(seat.seatNumber) ? 0 : 180);
  room.part<HeldWeapons>()->setWeaponFigure(seat.seatNumber, Weapon::SkyGun, *gunFigure);
  flyToOwner(room, seat, gunFigure,
             FieldView::kMiddle - room.fieldView.directionToMiddle(seat.seatNumber) * 150,
             room.fieldView.gunFoot(seat.seatNumber), 0,
             [&room, gunRecord](SeatRecord& winner) { armSkyGun(room, winner, gunRecord); });
}
