// Handles the messages with the state of the room and its players.
#include <algorithm>

#include "module/game/controller/RoomEntry.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/room/Bounty.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/room/SkillEnergy.h"
#include "module/kelpora/script/utils/Units.h"

namespace {

// Takes over the limits of the room and starts its clock. Setting hasReceivedState tells the rest
// of the room that the limits in RoomData now come from the server and aren't the initial values.
void applyState(Room& room, const Value& state) {
  RoomData& roomData = room.roomData;
  roomData.hasReceivedState = true;
  roomData.minCannonLevel = std::max(1, int(state["allowedMinCannonLevel"].toInt()));
  const int maxLevel = int(state["allowedMaxCannonLevel"].toInt());
  // A maximum of 0 or less isn't taken as a limit; the general maximum applies then.
  roomData.maxCannonLevel = maxLevel > 0 ? maxLevel : KelporaDef::CannonUpgradeMaxLevel;
  // Any value of onOffEnergySkill but 1 turns the energy off: with coinsPerPoint at 0,
  // SkillEnergy::addShot() returns before it divides.
  roomData.skillEnergy->coinsPerPoint =
      state["onOffEnergySkill"].toInt() == 1 ? state["accEnergyStandard"].toInt() : 0;
  room.startAtServerTime(secondsFromMillis(state["curTime"]));
}

// Replaces the purse of the seat. Coins that animations still held back become visible, and wins
// that are reported later are added in full.
void applyItems(SeatRecord& seat, const Value& player) {
  const int64_t gold = player["gold"].toInt(seat.purse().amount());
  Value items = itemsOf(player["goodsType"], player["goodsValue"]);
  if (seat.isSelf) {
    // Gold has to go along in this list, because setItemCount() ignores it for the player's own
    // seat.
    items.push({{"growId", Grow::GOLD}, {"value", gold}});
    return data().player.setGrows(items, false);
  }
  seat.purse() = Purse(gold);
  // Items that aren't in the message keep their counts.
  for (const Value& item : items)
    seat.setItemCount(int(item["growId"].toInt()), item["value"].toInt());
}

// Later messages report only changes of the energy and of the bounty, so this sets their start
// values.
void applyEnergyAndBounty(Room& room, const SeatRecord& seat, const Value& player) {
  RoomData& roomData = room.roomData;
  // Without an energy record the points and the remainder stay as they are.
  if (const Value& energyRecord = player["energySkill"]; seat.isSelf && energyRecord) {
    roomData.skillEnergy->points = energyRecord["accEnergy"].toInt();
    roomData.skillEnergy->coinRemainder = energyRecord["energyAccFishCoin"].toInt();
  }
  const Value &kindIds = player["gameTaskFishKindId"],
              &caughtCounts = player["gameTaskFinishedFishCnt"];
  // The two lists belong together by index: kinds 7 and 9 with counts 2 and 5 mean two catches of
  // kind 7 and five of kind 9. This is done for other players' seats, too.
  for (size_t i = 0; i < kindIds.size(); ++i)
    roomData.bounty->setCaughtCount(seat.seatNumber, int(kindIds[i].toInt()),
                                    int(caughtCounts[i].toInt()));
}

// Copies a player's full record into his seat. The seat must have its isSelf flag already, since
// that decides whether coins and items go to the lobby's data or into the record. playerSeated()
// comes last, so that it finds the gun, items, energy and bounty filled in.
void applyPlayer(Room& room, SeatRecord& seat, const Value& player) {
  seat.hasFullRecord = true;
  seat.skinId = int(player["cannonType"].toInt());
  seat.cannonLevel = int(player["cannonLevel"].toInt());
  seat.unlockedCannonLevel = int(player["maxCannonLevel"].toInt());
  // The cost of a shot is a multiple of the power, so a power of 0 would make shots free.
  seat.cannonPower = std::max(int(player["cannonPower"].toInt()), 1);
  seat.playerLevel = int(player["playerLevel"].toInt());
  seat.vipLevel = int(player["vip"].toInt());
  seat.useTitleType = int(player["useTitleType"].toInt());
  seat.useHeadFrameType = int(player["useHeadFrameType"].toInt());
  seat.wing = {int(player["useWingId"].toInt()), int(player["useWingLv"].toInt()),
               int(player["maxWingLv"].toInt())};
  applyItems(seat, player);
  applyEnergyAndBounty(room, seat, player);
  room.playerSeated(seat);
}

const bool areHandlersAdded = Room::addHandlers({
    {"kvor_init_game", applyState},
    {"kvor_player_info",
     [](Room& room, const Value& message) {
       // A player without a seat number is looked up as -1, because 0 is a real seat.
       for (const Value& player : message["players"])
         if (SeatRecord* seat = room.seat(int(player["seat"].toInt(-1))))
           applyPlayer(room, *seat, player);
     }},
    {"kvor_init_game_fail",
     [](Room&, const Value&) { roomEntry().leaveNow(RoomEntry::kBusyText); }},
    // The lobby's data already has the player's own items. Of other players only the gold is
    // visible.
    {"push_update_grow",
     [](Room& room, const Value& notice) {
       // A notice about somebody who has no seat here is dropped.
       SeatRecord* seat = room.roomData.getPlayerInfoByUserId(notice["playerId"].toInt());
       if (!seat || seat->isSelf) return;
       for (const Value& item : notice["growList"])
         if (item["growId"] == Grow::GOLD) room.setGold(*seat, item["value"].toInt());
     }},
});

}  // namespace
