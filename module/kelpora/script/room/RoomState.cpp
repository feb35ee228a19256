// Handles the messages with the state of the room and its players.
#include <algorithm>

#include "module/game/controller/RoomEntry.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/def/KelporaDef.h"
#include "module/kelpora/script/room/Bounty.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/room/SkillEnergy.h"
#include "module/kelpora/script/utils/Units.h"

namespace {

void takeState(Room& room, const Value& state) {
  RoomData& known = room.roomData;
  known.started = true;
  known.minCannonLevel = std::max(1, int(state["allowedMinCannonLevel"].toInt()));
  const int most = int(state["allowedMaxCannonLevel"].toInt());
  known.maxCannonLevel = most > 0 ? most : KelporaDef::CannonUpgradeMaxLevel;
  known.energy->rate =
      state["onOffEnergySkill"].toInt() == 1 ? state["accEnergyStandard"].toInt() : 0;
  room.begin(secondsOf(state["curTime"]));
}

// Replaces the purse of the seat. Coins that animations still held back become visible, and wins
// that are reported later are added in full.
void takeItems(SeatRecord& seat, const Value& player) {
  const int64_t gold = player["gold"].toInt(seat.purse().count());
  Value items = itemsOf(player["goodsType"], player["goodsValue"]);
  if (seat.isSelf) {
    items.push({{"growId", Grow::GOLD}, {"value", gold}});
    return data().player.setGrows(items, false);
  }
  seat.purse() = Purse(gold);
  for (const Value& item : items) seat.setItem(int(item["growId"].toInt()), item["value"].toInt());
}

// Later messages report only changes of the energy and of the bounty, so this sets their start
// values.
void takeProgress(Room& room, const SeatRecord& seat, const Value& player) {
  RoomData& known = room.roomData;
  if (const Value& skill = player["energySkill"]; seat.isSelf && skill) {
    known.energy->energy = skill["accEnergy"].toInt();
    known.energy->bulletCosts = skill["energyAccFishCoin"].toInt();
  }
  const Value &kinds = player["gameTaskFishKindId"], &caught = player["gameTaskFinishedFishCnt"];
  for (size_t i = 0; i < kinds.size(); ++i)
    known.bounty->setProgress(seat.seat, int(kinds[i].toInt()), int(caught[i].toInt()));
}

void takePlayer(Room& room, SeatRecord& seat, const Value& player) {
  seat.entered = true;
  seat.skinId = int(player["cannonType"].toInt());
  seat.cannonLevel = int(player["cannonLevel"].toInt());
  seat.unlockedMaxLevel = int(player["maxCannonLevel"].toInt());
  seat.cannonPower = std::max(int(player["cannonPower"].toInt()), 1);
  seat.gameRank = int(player["playerLevel"].toInt());
  seat.vip = int(player["vip"].toInt());
  seat.useTitleType = int(player["useTitleType"].toInt());
  seat.useHeadFrameType = int(player["useHeadFrameType"].toInt());
  seat.wing = {int(player["useWingId"].toInt()), int(player["useWingLv"].toInt()),
               int(player["maxWingLv"].toInt())};
  takeItems(seat, player);
  takeProgress(room, seat, player);
  room.playerSeated(seat);
}

const bool state = Room::addHandlers({
    {"kvor_init_game", takeState},
    {"kvor_player_info",
     [](Room& room, const Value& message) {
       for (const Value& player : message["players"])
         if (SeatRecord* seat = room.seat(int(player["seat"].toInt(-1))))
           takePlayer(room, *seat, player);
     }},
    {"kvor_init_game_fail", [](Room&, const Value&) { roomEntry().leaveNow(RoomEntry::kBusy); }},
    // The player's own items are already in the lobby's store. Of other players only the gold is
    // visible.
    {"push_update_grow",
     [](Room& room, const Value& push) {
       SeatRecord* seat = room.roomData.getPlayerInfoByUserId(push["playerId"].toInt());
       if (!seat || seat->isSelf) return;
       for (const Value& item : push["growList"])
         if (item["growId"] == Grow::GOLD) room.setGold(*seat, item["value"].toInt());
     }},
});

}  // namespace
