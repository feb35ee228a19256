/*
 * Decides what a press of plus or minus leads to: a request for another level, a tip or a popup.
 * Several conditions can hold at once, so the order of the tests decides the result. Neither
 * function stores a level itself.
 */
#include "module/kelpora/script/guns/CannonLevel.h"

#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/OfferData.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/TableCannonUpgrade.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/guns/Unlock.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Cmd.h"

namespace {

void requestLevel(int level) {
  cmd("fish_switch_cannon_level", {{"level", level}});
  sounds().playEffect("CannonMulti");
}

void showTipWithSound(const char* tip) {
  newTip(tip);
  sounds().playEffect("CannonMulti");
}

}  // namespace

void raiseCannonLevel(Room& room) {
  const SeatRecord* ownSeat = room.ownSeat();
  if (!ownSeat) return;
  const int level = ownSeat->cannonLevel, maxLevel = room.roomData.maxCannonLevel;
  // At the room's highest level there is nothing more to offer if it is also the highest of all or
  // no further zone follows.
  if (level == maxLevel && (level == KelporaDef::CannonUpgradeMaxLevel || !room.zone.nextZoneId))
    return showTipWithSound("已是最高炮倍!");
  // The room's limit is tested before the player's own, so if both are reached he is offered the
  // next zone, not the unlocking.
  if (level == maxLevel)
    offerNextZone();
  else if (level == ownSeat->unlockedCannonLevel)
    showPopup("UnlockCannon");
  else
    requestLevel(tables().cannons.levelAbove(level, room.roomData.minCannonLevel,
                                             room.roomData.highestUsableCannonLevel()));
}

void lowerCannonLevel(Room& room) {
  const SeatRecord* ownSeat = room.ownSeat();
  if (!ownSeat) return;
  const int level = ownSeat->cannonLevel,
            highestUsableLevel = room.roomData.highestUsableCannonLevel();
  if (level < room.zone.minRaceCannonLevel) return newTip("只有使用最高炮倍才可以进行比赛哦!");
  if (room.zone.isCouponZone) {
    const int64_t minLevel = data().offers.couponRoomInfo["minCannonLv"].toInt();
    if (level < minLevel) return;
    // With a minimum of 10 and a highest usable level of 50, minus at 10 requests 50.
    if (level == minLevel) return requestLevel(highestUsableLevel);  // starts again at the top
  }
  // The higher of the two minimums counts: with 5 and 20, minus stops at 20.
  if (level == std::max(room.roomData.minCannonLevel, room.zone.minRaceCannonLevel))
    return showTipWithSound("已是最低炮倍!");
  requestLevel(
      tables().cannons.levelBelow(level, room.roomData.minCannonLevel, highestUsableLevel));
}
