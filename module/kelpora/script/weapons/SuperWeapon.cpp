/*
 * Turns a player's touch and the server's messages into the stages of a super weapon: selected,
 * beam, rockets, end. While a weapon is selected but not yet confirmed, its id in the seat record
 * is 0, and several steps tell the stages apart by that. The server's reply brings the id and
 * starts the beam, which HeldWeapons keeps as the figure of the seat until the rockets start. The
 * last blast message disarms the seat and shows the total win. A sync message can lead straight
 * into the beam or the flight, so it arms the seat itself.
 */
#include "module/kelpora/script/weapons/SuperWeapon.h"

#include <algorithm>

#include "engine/node/Actions.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/guns/Gun.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/utils/Numbers.h"
#include "module/kelpora/script/utils/Units.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"
#include "module/kelpora/script/wins/Plates.h"
#include "module/kelpora/script/wins/WinAnimations.h"
#include "module/sdk/pb/Cmd.h"

namespace {

using Weapon = SeatRecord::Weapon;

// For a weapon that is selected but not fired, since the player may aim for as long as he likes.
// 1e9 seconds are more than 31 years.
constexpr double kNoTimeLimit = 1e9;
constexpr double kMaxBeamSeconds = 60;  // in case the server never ends it
constexpr double kGraceSeconds = 10;    // after the flight of the rockets, for the same case

// The server's angles are clockwise, on its own side of the field. A seat has no gun until the
// server has sent the record of its player.
double serverAngle(Room& room, int seatNumber) {
  // Without a gun the result is 0, so a request can still be built.
  const Gun* gun = room.part<Guns>()->gun(seatNumber);
  return gun ? -room.fieldView.flipAngleForOwnSeat(gun->degrees()) : 0;
}

// The beam points in the same direction as the gun. The client of its player sends each new angle
// to the server.
class Beam : public Node {
 public:
  // Keeps references to the room and the seat record, so both must outlive the beam. The id is
  // copied, because the seat's weapon can change while the beam is shown.
  Beam(Room& room, const SeatRecord& seat, const Weapon& weapon)
      : room_(room), seat_(seat), weaponId_(weapon.id) {
    auto& skeleton = addChild(make<Skeleton>(tables().resources.figurePath("guangshu")));
    const RoomItem* item = tables().items.getRecordById(weapon.itemId);
    skeleton.play(item ? item->superWeaponAnimation : "", Skeleton::Play::Loop);
    setScaleX(0);
    // The beam widens from nothing in 0.1 seconds. If nobody removes it, it goes by itself after
    // 60.1 seconds.
    runAction(sequence(scaleTo(0.1, 1), wait(kMaxBeamSeconds), removeSelf()));
    sounds().playEffect("SuperWeapons");
    // The starting angle counts as sent, so nothing goes to the server until the gun turns.
    sentAngle_ = serverAngle(room, seat.seatNumber);
    // Places the beam at once. Otherwise it would stay at its default position until the first
    // update.
    aimBeam(0);
    scheduleUpdate([this](double seconds) { aimBeam(seconds); });
  }

 private:
  // Runs at each update. It moves the beam to the muzzle, and for the player's own seat it also
  // reports the angle. A beam whose gun is gone removes itself.
  void aimBeam(double seconds) {
    const Gun* gun = room_.part<Guns>()->gun(seat_.seatNumber);
    if (!gun) return removeFromParent();
    setPosition(room_.fieldView.muzzle(seat_.seatNumber, gun->degrees()));
    setRotation(-gun->degrees());
    secondsSinceRequest_ += seconds;
    const double angle = serverAngle(room_, seat_.seatNumber);
    // At most one request per fire interval. Angles in between are skipped, and the newest one is
    // sent when the interval is over. The time also runs while the gun is still, so the first turn
    // after a long pause is reported at once.
    if (!seat_.isSelf || angle == sentAngle_ || secondsSinceRequest_ < seat_.fireInterval()) return;
    secondsSinceRequest_ = 0;
    sentAngle_ = angle;
    cmd("fish_super_weapons_move_sync_angle", {{"weaponId", weaponId_}, {"angle", angle}});
  }

  Room& room_;
  const SeatRecord& seat_;
  const int64_t weaponId_;
  double sentAngle_ = 0, secondsSinceRequest_ = 0;
};

// Can run twice for one weapon: when the rockets start and again at the last blast.
void endBeam(Room& room, const SeatRecord& seat) {
  room.part<HeldWeapons>()->removeWeaponFigure(seat.seatNumber, Weapon::SuperWeapon);
}

// The time limit here is that of the beam. When the rockets start, it is replaced by a shorter one
// that fits their flight.
Weapon weaponOf(const Value& message) {
  return {.kind = Weapon::SuperWeapon,
          .id = message["weaponId"].toInt(),
          .itemId = int(message["superWeaponsType"].toInt()),
          .secondsLeft = kMaxBeamSeconds};
}
// Comparing the id keeps a late message about an earlier weapon from changing the present one.
bool holdsWeapon(const SeatRecord& seat, const Value& message) {
  return seat.specialWeapon.kind == Weapon::SuperWeapon &&
         message["weaponId"] == seat.specialWeapon.id;
}

// Marks the weapon as fired. If it wasn't selected in this room before, it is armed first.
void markFired(Room& room, SeatRecord& seat, const Value& message) {
  HeldWeapons& weapons = *room.part<HeldWeapons>();
  const Weapon weapon = weaponOf(message);
  // This is the state that aimSuperWeapon leaves: the right kind, but no id yet. Then arming again
  // is skipped and setFired alone completes the weapon. Other players' weapons and those from a
  // sync message take the longer way.
  const bool isSelected = seat.specialWeapon.kind == Weapon::SuperWeapon && !seat.specialWeapon.id;
  if (!isSelected) weapons.arm(seat, weapon);
  weapons.setFired(seat, weapon);
  // Must come after setFired. The end of aiming runs removeUnusedWeapon, which disarms a super
  // weapon that still has no id.
  if (seat.isSelf && weapons.aimKind() == HeldWeapons::AimKind::SuperWeapon) weapons.stopAiming();
}

// The player's own gun follows his finger instead.
void turnGun(Room& room, const SeatRecord& seat, const Value& message) {
  if (Gun* gun = room.part<Guns>()->gun(seat.seatNumber); gun && !seat.isSelf)
    gun->turnTo(room.fieldView.flipAngleForOwnSeat(-float(message["angle"].toDouble())));
}

// The gun is turned first, because the constructor of the beam reads the gun's angle for its place
// and its direction.
void startBeam(Room& room, SeatRecord& seat, const Value& message) {
  turnGun(room, seat, message);
  HeldWeapons& weapons = *room.part<HeldWeapons>();
  Node& beam = weapons.addChild(make<Beam>(room, seat, weaponOf(message)), -1);
  // Registers the beam under the seat, which is how endBeam finds it later.
  weapons.setWeaponFigure(seat.seatNumber, Weapon::SuperWeapon, beam);
}

// --- The end of the beam ---

void flyRockets(Room& room, const SeatRecord& seat, const Value& message, double flightSeconds) {
  HeldWeapons& weapons = *room.part<HeldWeapons>();
  const Value &xs = message["randomPointX"], &ys = message["randomPointY"];
  // The coordinates come as two parallel lists. If their lengths differ, the surplus is ignored: 5
  // x values and 4 y values give 4 rockets.
  for (size_t i = 0; i < std::min(xs.size(), ys.size()); ++i) {
    const Vec2 goal =
        room.fieldView.flipForOwnSeat({float(xs[i].toDouble()), float(ys[i].toDouble())});
    Node& rocket = showEffect("rocket", weapons, room.fieldView.gunCenter(seat.seatNumber));
    // Converts the gun's angle into a rotation of the picture: 90 degrees become 0, and 30 become
    // 60.
    rocket.setRotation(90 - room.fieldView.gunAngle(seat.seatNumber, goal));
    // All rockets take the same time, however far they fly, so they land together. The blast is
    // added to the weapons' layer and not to the rocket, which is removed right after it.
    rocket.runAction(sequence(moveTo(flightSeconds, goal),
                              call([&weapons, goal] { showEffect("rocketBlast", weapons, goal); }),
                              removeSelf()));
  }
  sounds().playEffect("SuperWeaponsHuoJian");
}

// The message about the last blast contains the sum of all wins of this weapon.
void showTotalWin(const Catch& caught) {
  const int64_t totalCoins = caught.message["sumAddGold"].toInt();
  if (!caught.seat.isSelf || totalCoins <= 0) return;
  // Holds back what the earlier messages have won, without the coins of this one. With a sum of
  // 1000 and 300 coins in this message, 700 are held back here, while the plate counts up to 1000.
  // The shared pointer lets the callback and the plate own the same object.
  const auto heldBackCoins =
      std::make_shared<HeldBackWin>(caught.seat.purse().holdBack(totalCoins - caught.wonCoins));
  caught.room.part<WinAnimations>()->showWinInMiddle(
      WinAnimations::Importance::BigWin, "superGains", {}, 0, [=](Node& plate) {
        effectPart(plate, "amount").runAction(countTo(2, 0, totalCoins));
        plate.keepUntilRemoved(heldBackCoins);
      });
}

void endWeapon(Catch& caught) {
  Room& room = caught.room;
  endBeam(room, caught.seat);
  // The seat may hold another kind of weapon by now, and that one must stay. disarm gets a copy,
  // so it doesn't depend on the record that it changes.
  if (caught.seat.specialWeapon.kind == Weapon::SuperWeapon)
    room.part<HeldWeapons>()->disarm(caught.seat, Weapon(caught.seat.specialWeapon));
  showTotalWin(caught);
  const Value addedItems = itemsOf(caught.message["addGrowId"], caught.message["addGrowValue"]);
  if (const int64_t score = amountOf(addedItems, KelporaDef::ESkill_ID_NuclearScore))
    showWinPlate(room, caught.seat.seatNumber, "big 39", score);
}

void showHits(Catch& caught) {
  // A fish that is no longer in the field is skipped.
  for (const Value& id : caught.message["crashFishIds"])
    if (Fish* fish = caught.room.part<FishField>()->find(id.toInt())) fish->showHit();
}

// Only the last of these messages has the new gold total.
bool addWeaponRules(std::string_view name, void (*extraStep)(Catch&)) {
  // Both messages have the same fields and differ only in their extra step. The usual plate is
  // off, because endWeapon shows its own.
  return Catch::addRules(
      {.name = name,
       .fishField = "fishIds",
       .wonCoinsField = "fishGolds",
       .cannonLevelField = "",
       .skillField = "",
       .itemsField = ""},
      {{.showsWinPlate = false, .countsForTasks = false, .extraStep = extraStep}});
}
const bool areRulesAdded = addWeaponRules("fish_super_weapons_crash", showHits) &&
                           addWeaponRules("fish_super_weapons_bomb", endWeapon);

const bool areHandlersAdded = Room::addHandlers({
    {"fish_super_weapons_use",
     [](Room& room, SeatRecord& seat, const Value& notice) {
       // The message contains the number that is left, so it replaces the count instead of
       // lowering it.
       if (seat.isSelf)
         seat.setItemCount(int(notice["superWeaponsType"].toInt()),
                           notice["superWeaponCnt"].toInt());
       markFired(room, seat, notice);
       startBeam(room, seat, notice);
     }},
    {"fish_super_weapons_use_fail",
     [](Room& room, const Value& notice) {
       constexpr int kMaxFinalFailId = 6;  // after a higher one the player can try again
       if (notice["failId"].toInt() > kMaxFinalFailId)
         return room.part<HeldWeapons>()->handleRefusal();
       // A final refusal ends the aiming, and with it goes the selected weapon without an id. With
       // failId 6 this happens, with 7 handleRefusal decides.
       if (room.part<HeldWeapons>()->aimKind() == HeldWeapons::AimKind::SuperWeapon)
         room.part<HeldWeapons>()->stopAiming();
     }},
    {"fish_super_weapons_move_sync_angle",
     [](Room& room, SeatRecord& seat, const Value& message) {
       if (holdsWeapon(seat, message)) turnGun(room, seat, message);
     }},
    {"fish_super_weapons_start_fly",
     [](Room& room, SeatRecord& seat, const Value& message) {
       const double flightSeconds = secondsFromMillis(message["flyTime"]);
       endBeam(room, seat);
       // A flyTime of 3000 gives a limit of 3 + 10 = 13 seconds. The last blast normally ends the
       // weapon before that.
       if (holdsWeapon(seat, message))
         seat.specialWeapon.secondsLeft = flightSeconds + kGraceSeconds;
       flyRockets(room, seat, message, flightSeconds);
     }},
    {"fish_super_weapons_sync",
     [](Room& room, SeatRecord& seat, const Value& message) {
       // Sets up the whole state from one message, for a view that hasn't seen the weapon being
       // fired.
       markFired(room, seat, message);
       if (!message["startFly"].toBool()) return startBeam(room, seat, message);
       endBeam(room, seat);
       const double secondsLeft = secondsFromMillis(message["remainingFlyTime"]);
       // If no time is left, the rockets have already landed and aren't shown again.
       if (secondsLeft > 0) flyRockets(room, seat, message, secondsLeft);
     }},
});

}  // namespace

// The player must have a seat when this is called. The weapon appears at his gun at once, but the
// item is used up only when the server confirms the shot.
void aimSuperWeapon(Room& room, int itemId) {
  HeldWeapons& weapons = *room.part<HeldWeapons>();
  const auto fire = [&room, itemId](Vec2) {
    // The seat is looked up again at the touch, because it can be gone by then.
    SeatRecord* ownSeat = room.ownSeat();
    if (!ownSeat) return false;
    ownSeat->specialWeapon.isFired = true;  // a weapon that is won from now on waits
    cmd("fish_super_weapons_use",
        {{"superWeaponsType", itemId}, {"angle", serverAngle(room, ownSeat->seatNumber)}});
    return true;
  };
  const auto removeUnusedWeapon = [&room, &weapons] {
    SeatRecord* ownSeat = room.ownSeat();
    // A weapon with an id has been confirmed by the server and must survive the end of aiming.
    if (ownSeat && ownSeat->specialWeapon.kind == Weapon::SuperWeapon && !ownSeat->specialWeapon.id)
      weapons.disarm(*ownSeat, Weapon(ownSeat->specialWeapon));
  };
  weapons.startAiming(
      {.kind = HeldWeapons::AimKind::SuperWeapon, .onTouch = fire, .onEnd = removeUnusedWeapon});
  // Arms after startAiming. If that call ends an earlier aim, the callback of the earlier aim
  // would otherwise remove the new weapon, which has no id either.
  weapons.arm(*room.ownSeat(),
              {.kind = Weapon::SuperWeapon, .itemId = itemId, .secondsLeft = kNoTimeLimit});
}
