// Handles messages about shots and bullets.
#include <algorithm>
#include <cmath>

#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/guns/Bullets.h"
#include "module/kelpora/script/guns/Gun.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/room/SkillEnergy.h"
#include "module/public/script/utils/MessageBox.h"

namespace {

// Subtracts the cost of a shot. The player's own shots also add energy and use up race bullets.
void payShot(Room& room, SeatRecord& seat, const Value& message, int propId) {
  // A gold total of 0 may be missing in the message.
  if (room.zone.shotsCostCoins && !message.has("gold"))
    room.setGold(seat, std::max<int64_t>(0, seat.purse().amount() - seat.shotCost(propId)));
  if (!seat.isSelf) return;
  room.roomData.skillEnergy->addShot(std::llround(seat.cannonLevel * seat.shotCostFactor(propId)));
  if (const int bulletItemId = room.zone.raceBulletId) {
    const int64_t usedBulletCount =
        std::llround(tables().skins.skinOrDefault(seat.skinId).shotRules(propId).costMuti);
    seat.setItemCount(bulletItemId,
                      std::max<int64_t>(0, seat.itemCount(bulletItemId) - usedBulletCount));
    room.seatChanged(seat);
  }
}

void handlePlainShot(Room& room, SeatRecord& seat, const Value& message) {
  payShot(room, seat, message, 0);
  // The server's angles are clockwise.
  const float degrees = room.fieldView.flipAngleForOwnSeat(-float(message["angle"].toDouble()));
  room.part<Bullets>()->fireConfirmedShots(seat, {{.id = message["bulletId"].toInt(),
                                                   .degrees = degrees,
                                                   .costFactor = seat.shotCostFactor()}});
}

// A shot while a prop is active: one bullet for each barrel. If the message has no fish for a
// bullet, or the fish has left, the bullet takes the best other one.
void handlePropShot(Room& room, SeatRecord& seat, const Value& message) {
  const int propId =
      message["isLock"].toBool() ? KelporaDef::ItemID::Prop_Lock : KelporaDef::ItemID::Prop_Violent;
  const PropShotRules& propShotRules = tables().skins.skinOrDefault(seat.skinId).shotRules(propId);
  const bool passesThroughFish = message["cannonSkillTypeId"].toInt() > 0;
  const bool hasGoal =
      (message["x"].toDouble() > 0 || message["y"].toDouble() > 0) && !message["lockFishId"].size();
  const double totalCostFactor = seat.shotCostFactor(propId);
  payShot(room, seat, message, propId);

  const FishField& field = *room.part<FishField>();
  const Gun* gun = room.part<Guns>()->gun(seat.seatNumber);
  const Value& bulletIds = message["bulletId"];
  std::vector<Shot> shots;
  for (size_t i = 0; i < bulletIds.size(); ++i) {
    Shot barrelShot{.id = bulletIds[i].toInt(),
                    .kind = hasGoal ? &kGoalBullet : &kFollowingBullet,
                    .degrees = gun ? gun->degrees(i) : 90,
                    .targetId = message["lockFishId"][i].toInt(),
                    .barrelIndex = i,
                    .passThroughsLeft = passesThroughFish ? propShotRules.passThroughNum : 0};
    barrelShot.costFactor =
        totalCostFactor / double(bulletIds.size()) / (barrelShot.passThroughsLeft + 1);
    if (hasGoal)
      barrelShot.goal = room.fieldView.flipForOwnSeat(
          {float(message["x"].toDouble()),
           FieldView::kFieldSize.height - float(message["y"].toDouble())});
    else if (!field.find(barrelShot.targetId))
      for (const Fish* fish : field.bestLockTargets(1)) barrelShot.targetId = fish->id;
    shots.push_back(barrelShot);
  }
  room.part<Bullets>()->fireConfirmedShots(seat, shots);
}

const bool areHandlersAdded = Room::addHandlers({
    {"kvor_bullet_create", Room::OnlyWithRoomState, handlePlainShot},
    {"kvor_special_bullet_fire_create", Room::OnlyWithRoomState, handlePropShot},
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
         room.part<Guns>()->showWonCoins(seat->seatNumber, gold);
         if (seat->isSelf) newTip("成功回收了" + std::to_string(gold) + "金币", 3);
       }
       room.part<Bullets>()->clear();
     }},
});

}  // namespace
