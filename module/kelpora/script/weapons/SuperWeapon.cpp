#include "module/kelpora/script/weapons/SuperWeapon.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/catches/Plates.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/def/KelporaDef.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/effects/Numbers.h"
#include "module/kelpora/script/guns/Gun.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/utils/Units.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"
#include "module/sdk/pb/Cmd.h"

namespace {

using Weapon = SeatRecord::Weapon;

constexpr double kForEver = 1e9;
constexpr double kLongest = 60;  // s until a beam is removed, in case the server never ends it
constexpr double kGrace = 10;    // s after the flight of the rockets, for the same case

// The server's angles are clockwise, on its own side of the field. A seat has no gun until the
// server has sent the record of its player.
double angleOf(Room& room, int seat) {
  const Gun* gun = room.part<Guns>()->gun(seat);
  return gun ? -room.fieldView.toScreenAngle(gun->degrees()) : 0;
}

// The beam points in the same direction as the gun. The client of its player sends each new angle
// to the server.
class Beam : public Node {
 public:
  Beam(Room& room, const SeatRecord& seat, const Weapon& weapon)
      : room_(room), seat_(seat), id_(weapon.id) {
    auto& light = addChild(make<Skeleton>(tables().resources.figure("guangshu")));
    const RoomItem* item = tables().items.getRecordById(weapon.item);
    light.play(item ? item->beam : "", Skeleton::Play::Loop);
    setScaleX(0);
    runAction(sequence(scaleTo(0.1, 1), wait(kLongest), removeSelf()));
    sounds().playEffect("SuperWeapons");
    sentAngle_ = angleOf(room, seat.seat);
    point(0);
    scheduleUpdate([this](double seconds) { point(seconds); });
  }

 private:
  void point(double seconds) {
    const Gun* gun = room_.part<Guns>()->gun(seat_.seat);
    if (!gun) return removeFromParent();
    setPosition(room_.fieldView.muzzle(seat_.seat, gun->degrees()));
    setRotation(-gun->degrees());
    since_ += seconds;
    const double angle = angleOf(room_, seat_.seat);
    if (!seat_.isSelf || angle == sentAngle_ || since_ < seat_.fireInterval()) return;
    since_ = 0;
    sentAngle_ = angle;
    cmd("fish_super_weapons_move_sync_angle", {{"weaponId", id_}, {"angle", angle}});
  }

  Room& room_;
  const SeatRecord& seat_;
  const int64_t id_;
  double sentAngle_ = 0, since_ = 0;
};

void endBeam(Room& room, const SeatRecord& seat) {
  room.part<HeldWeapons>()->endFlight(seat.seat, Weapon::SuperWeapon);
}

Weapon weaponOf(const Value& message) {
  return {.kind = Weapon::SuperWeapon,
          .id = message["weaponId"].toInt(),
          .item = int(message["superWeaponsType"].toInt()),
          .seconds = kLongest};
}
bool isOf(const SeatRecord& seat, const Value& message) {
  return seat.weapon.kind == Weapon::SuperWeapon && message["weaponId"] == seat.weapon.id;
}

// Marks the weapon as fired. If it wasn't selected in this room before, it is armed first.
void hold(Room& room, SeatRecord& seat, const Value& message) {
  HeldWeapons& hand = *room.part<HeldWeapons>();
  const Weapon weapon = weaponOf(message);
  const bool isChosen = seat.weapon.kind == Weapon::SuperWeapon && !seat.weapon.id;
  if (!isChosen) hand.arm(seat, weapon);
  hand.fire(seat, weapon);
  if (seat.isSelf && hand.aimed() == HeldWeapons::AimKind::SuperWeapon) hand.stopAiming();
}

// The player's own gun follows his finger instead.
void turnGun(Room& room, const SeatRecord& seat, const Value& message) {
  if (Gun* gun = room.part<Guns>()->gun(seat.seat); gun && !seat.isSelf)
    gun->turn(room.fieldView.toScreenAngle(-float(message["angle"].toDouble())));
}

void shine(Room& room, SeatRecord& seat, const Value& message) {
  turnGun(room, seat, message);
  HeldWeapons& hand = *room.part<HeldWeapons>();
  Node& beam = hand.addChild(make<Beam>(room, seat, weaponOf(message)), -1);
  hand.setFlight(seat.seat, Weapon::SuperWeapon, beam);
}

// --- The end of the beam ---

void flyRockets(Room& room, const SeatRecord& seat, const Value& message, double seconds) {
  HeldWeapons& hand = *room.part<HeldWeapons>();
  const Value &xs = message["randomPointX"], &ys = message["randomPointY"];
  for (size_t i = 0; i < std::min(xs.size(), ys.size()); ++i) {
    const Vec2 goal = room.fieldView.toScreen({float(xs[i].toDouble()), float(ys[i].toDouble())});
    Node& rocket = showEffect("rocket", hand, room.fieldView.center(seat.seat));
    rocket.setRotation(90 - room.fieldView.aim(seat.seat, goal));
    rocket.runAction(sequence(moveTo(seconds, goal),
                              call([&hand, goal] { showEffect("rocketBlast", hand, goal); }),
                              removeSelf()));
  }
  sounds().playEffect("SuperWeaponsHuoJian");
}

// The message about the last blast contains the sum of all wins of this weapon.
void showGains(const Catch& caught) {
  const int64_t sum = caught.message["sumAddGold"].toInt();
  if (!caught.seat.isSelf || sum <= 0) return;
  Node& plate = showEffect("superGains", caught.coins(), FieldView::kMiddle);
  effectPart(plate, "amount").runAction(countTo(2, 0, sum));
  plate.keepUntilRemoved(caught.seat.purse().hold(sum - caught.win));
}

void end(Catch& caught) {
  Room& room = caught.room;
  endBeam(room, caught.seat);
  if (caught.seat.weapon.kind == Weapon::SuperWeapon)
    room.part<HeldWeapons>()->disarm(caught.seat, Weapon(caught.seat.weapon));
  showGains(caught);
  const Value gains = itemsOf(caught.message["addGrowId"], caught.message["addGrowValue"]);
  if (const int64_t score = countOf(gains, KelporaDef::ESkill_ID_NuclearScore))
    showPlate(room, caught.seat.seat, "big 39", score);
}

void flash(Catch& caught) {
  for (const Value& id : caught.message["crashFishIds"])
    if (Fish* fish = caught.room.part<FishField>()->find(id.toInt())) fish->flinch();
}

// Only the last of these messages has the new gold total.
bool addWeaponRules(std::string_view name, void (*show)(Catch&)) {
  return Catch::addRules(
      {.name = name, .fish = "fishIds", .win = "fishGolds", .level = "", .skill = "", .items = ""},
      {{.plate = false, .tasks = false, .showMore = show}});
}
const bool catches = addWeaponRules("fish_super_weapons_crash", flash) &&
                     addWeaponRules("fish_super_weapons_bomb", end);

const bool handlers = Room::addHandlers({
    {"fish_super_weapons_use",
     [](Room& room, SeatRecord& seat, const Value& use) {
       if (seat.isSelf)
         seat.setItem(int(use["superWeaponsType"].toInt()), use["superWeaponCnt"].toInt());
       hold(room, seat, use);
       shine(room, seat, use);
     }},
    {"fish_super_weapons_use_fail",
     [](Room& room, const Value& refused) {
       constexpr int kLast = 6;
       if (refused["failId"].toInt() > kLast) return room.part<HeldWeapons>()->answered();
       if (room.part<HeldWeapons>()->aimed() == HeldWeapons::AimKind::SuperWeapon)
         room.part<HeldWeapons>()->stopAiming();
     }},
    {"fish_super_weapons_move_sync_angle",
     [](Room& room, SeatRecord& seat, const Value& message) {
       if (isOf(seat, message)) turnGun(room, seat, message);
     }},
    {"fish_super_weapons_start_fly",
     [](Room& room, SeatRecord& seat, const Value& message) {
       const double seconds = secondsOf(message["flyTime"]);
       endBeam(room, seat);
       if (isOf(seat, message)) seat.weapon.seconds = seconds + kGrace;
       flyRockets(room, seat, message, seconds);
     }},
    {"fish_super_weapons_sync",
     [](Room& room, SeatRecord& seat, const Value& message) {
       hold(room, seat, message);
       if (!message["startFly"].toBool()) return shine(room, seat, message);
       endBeam(room, seat);
       const double left = secondsOf(message["remainingFlyTime"]);
       if (left > 0) flyRockets(room, seat, message, left);
     }},
});

}  // namespace

void chooseSuperWeapon(Room& room, int item) {
  HeldWeapons& hand = *room.part<HeldWeapons>();
  const auto fire = [&room, item](Vec2) {
    SeatRecord* own = room.ownSeat();
    if (!own) return false;
    own->weapon.fired = true;  // a weapon that is won from now on waits
    cmd("fish_super_weapons_use",
        {{"superWeaponsType", item}, {"angle", angleOf(room, own->seat)}});
    return true;
  };
  const auto putAway = [&room, &hand] {
    SeatRecord* own = room.ownSeat();
    if (own && own->weapon.kind == Weapon::SuperWeapon && !own->weapon.id)
      hand.disarm(*own, Weapon(own->weapon));
  };
  hand.startAiming({.what = HeldWeapons::AimKind::SuperWeapon, .touched = fire, .ended = putAway});
  hand.arm(*room.ownSeat(), {.kind = Weapon::SuperWeapon, .item = item, .seconds = kForEver});
}
