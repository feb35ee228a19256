// Handles messages about shots and bullets.
#include <algorithm>
#include <cmath>

#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/def/KelporaDef.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/guns/Bullets.h"
#include "module/kelpora/script/guns/Gun.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/room/SkillEnergy.h"
#include "module/public/script/utils/MessageBox.h"

namespace {

// Subtracts the cost of a shot. The player's own shots also add energy and use up race bullets.
void payShot(Room& room, SeatRecord& seat, const Value& shot, int prop) {
  // A gold total of 0 may be missing in the message.
  if (room.zone.coinCheck && !shot.has("gold"))
    room.setGold(seat, std::max<int64_t>(0, seat.purse().amount() - seat.shotCost(prop)));
  if (!seat.isSelf) return;
  room.roomData.energy->addShot(std::llround(seat.cannonLevel * seat.shotMultiple(prop)));
  if (const int bulletItem = room.zone.raceBullet) {
    const int64_t usedBullets =
        std::llround(tables().skins.equipped(seat.skinId).shots(prop).costMuti);
    seat.setItem(bulletItem, std::max<int64_t>(0, seat.item(bulletItem) - usedBullets));
    room.seatChanged(seat);
  }
}

void handlePlainShot(Room& room, SeatRecord& seat, const Value& shot) {
  payShot(room, seat, shot, 0);
  // The server's angles are clockwise.
  const float degrees = room.fieldView.toScreenAngle(-float(shot["angle"].toDouble()));
  room.part<Bullets>()->shoot(
      seat,
      {{.id = shot["bulletId"].toInt(), .degrees = degrees, .costMultiple = seat.shotMultiple()}});
}

// A shot while a prop is active: one bullet for each barrel. If the message has no fish for a
// bullet, or the fish has left, the bullet takes the best other one.
void handlePropShot(Room& room, SeatRecord& seat, const Value& shot) {
  const int prop =
      shot["isLock"].toBool() ? KelporaDef::ItemID::Prop_Lock : KelporaDef::ItemID::Prop_Violent;
  const PropShots& rules = tables().skins.equipped(seat.skinId).shots(prop);
  const bool pierces = shot["cannonSkillTypeId"].toInt() > 0;
  const bool hasGoal =
      (shot["x"].toDouble() > 0 || shot["y"].toDouble() > 0) && !shot["lockFishId"].size();
  const double cost = seat.shotMultiple(prop);
  payShot(room, seat, shot, prop);

  const FishField& field = *room.part<FishField>();
  const Gun* gun = room.part<Guns>()->gun(seat.seat);
  const Value& bulletIds = shot["bulletId"];
  std::vector<Shot> shots;
  for (size_t i = 0; i < bulletIds.size(); ++i) {
    Shot barrelShot{.id = bulletIds[i].toInt(),
                    .kind = hasGoal ? &kPointBullet : &kFollowingBullet,
                    .degrees = gun ? gun->degrees(i) : 90,
                    .targetId = shot["lockFishId"][i].toInt(),
                    .barrel = i,
                    .passesLeft = pierces ? rules.passThroughNum : 0};
    barrelShot.costMultiple = cost / double(bulletIds.size()) / (barrelShot.passesLeft + 1);
    if (hasGoal)
      barrelShot.goal = room.fieldView.toScreen(
          {float(shot["x"].toDouble()), FieldView::kField.height - float(shot["y"].toDouble())});
    else if (!field.find(barrelShot.targetId))
      for (const Fish* fish : field.lockTargets(1)) barrelShot.targetId = fish->id;
    shots.push_back(barrelShot);
  }
  room.part<Bullets>()->shoot(seat, shots);
}

const bool shots = Room::addHandlers({
    {"kvor_bullet_create", Room::SinceState, handlePlainShot},
    {"kvor_special_bullet_fire_create", Room::SinceState, handlePropShot},
    {"kvor_scene_change", [](Room& room, const Value&) { room.part<Bullets>()->clear(); }},
    // The server pays back the bullets that were still in flight. It sends the new totals
    // separately.
    {"kvor_bullet_recall",
     [](Room& room, const Value& notice) {
       const Value& seats = notice["seat"];
       for (size_t i = 0; i < seats.size(); ++i) {
         const SeatRecord* seat = room.seat(int(seats[i].toInt()));
         const int64_t gold = notice["fishGold"][i].toInt();
         if (!seat || gold <= 0) continue;
         room.part<Guns>()->showWin(seat->seat, gold);
         if (seat->isSelf) newTip("成功回收了" + std::to_string(gold) + "金币");
       }
       room.part<Bullets>()->clear();
     }},
});

}  // namespace
