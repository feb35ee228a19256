#include "module/kelpora/script/guns/CannonLevel.h"

#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/OfferData.h"
#include "module/kelpora/script/data/TableCannonUpgrade.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/def/KelporaDef.h"
#include "module/kelpora/script/guns/Unlock.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Cmd.h"

namespace {

void ask(int level) {
  cmd("fish_switch_cannon_level", {{"level", level}});
  sounds().playEffect("CannonMulti");
}

void say(const char* tip) {
  newTip(tip);
  sounds().playEffect("CannonMulti");
}

}  // namespace

void raiseLevel(Room& room) {
  const SeatRecord* own = room.ownSeat();
  if (!own) return;
  const int level = own->cannonLevel, most = room.roomData.maxCannonLevel;
  if (level == most && (level == KelporaDef::CannonUpgradeMaxLevel || !room.zone.nextTier))
    return say("已是最高炮倍!");
  if (level == most)
    offerNextZone();
  else if (level == own->unlockedMaxLevel)
    showPopup("UnlockCannon");
  else
    ask(tables().cannons.above(level, room.roomData.minCannonLevel, room.roomData.highestLevel()));
}

void lowerLevel(Room& room) {
  const SeatRecord* own = room.ownSeat();
  if (!own) return;
  const int level = own->cannonLevel, highest = room.roomData.highestLevel();
  if (level < room.zone.minRaceLevel) return newTip("只有使用最高炮倍才可以进行比赛哦!");
  if (room.zone.couponLevels) {
    const int64_t least = data().offers.conponCfg["minCannonLv"].toInt();
    if (level < least) return;
    if (level == least) return ask(highest);
  }
  if (level == std::max(room.roomData.minCannonLevel, room.zone.minRaceLevel))
    return say("已是最低炮倍!");
  ask(tables().cannons.below(level, room.roomData.minCannonLevel, highest));
}
