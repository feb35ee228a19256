/*
 * Builds lists of requests from the room's tables and schedules them for the simulated players, as
 * if they had sent them. Each action goes through the room's normal handlers, so it has the same
 * effects as a real request. Quick actions, super weapons and catches are three schedules that
 * start together and overlap.
 */
#include "peer/room/AllVisuals.h"

#include <algorithm>

#include "peer/room/RoomServer.h"
#include "peer/server/PeerTables.h"

namespace {

using Seat = RoomServer::Seat;

struct PlayerAction {
  const char* request;
  Value record;
  // 0 if the action uses up no item.
  int usedItemId = 0;
};

std::vector<PlayerAction> quickActions() {
  std::vector<PlayerAction> actions;
  for (const Value& item : roomTable("items")) {
    const int id = idOf(item["id"].toText());
    // An item with both an animation and a description gives two actions, one for each request.
    if (item["torpedoAnim"]) actions.push_back({"fish_use_torpedo", {{"torpedoTypeId", id}}, id});
    if (item["description"]) actions.push_back({"kvor_user_prop", {{"propType", id}}, id});
  }
  for (const char* name :
       {"Nine_Thunder_Jade", "Tonifying_God_stone", "GOLDEN_CUDGEL_ID", "YunLong_Jade"})
    actions.push_back({"fish_use_torpedo", {{"torpedoTypeId", idOf(name)}}, idOf(name)});
  for (const Value& skin : roomTable("skins"))
    actions.push_back({"fish_switch_cannon_type", {{"cannonType", idOf(skin["growId"].toText())}}});
  for (const Value& wing : roomTable("wings"))
    actions.push_back({"fish_switch_wing", {{"wingId", idOf(wing["growId"].toText())}}});
  for (const Value& skill : roomTable("energy-skills"))
    actions.push_back({"kvor_use_energy_skill", {{"energySkillType", skill["id"]}}});
  return actions;
}

std::vector<PlayerAction> superWeaponActions() {
  std::vector<PlayerAction> actions;
  for (const Value& item : roomTable("items"))
    if (const int id = idOf(item["id"].toText()); item["beam"])
      actions.push_back({"fish_super_weapons_use", {{"superWeaponsType", id}, {"angle", -80}}, id});
  return actions;
}

void perform(RoomServer& room, Seat& seat, PlayerAction action) {
  // The player gets one of the item first, so that the handler finds something to use.
  if (action.usedItemId) ++room.inventory(seat)[action.usedItemId];
  // The target is chosen when the action runs, as the fish change in the meantime. It is 0 in an
  // empty room.
  const Value targetIds = Value::list({room.fishById.empty() ? 0 : room.fishById.begin()->first});
  action.record.set("attackFishId", targetIds);
  RoomServer::handlers().at(action.request)(room, seat, action.record);
}

void performInTurn(RoomServer& room, Seat& seat, const std::vector<PlayerAction>& actions,
                   double intervalSeconds) {
  double delay = 0;
  // exchange() returns the old delay, so at intervals of 0.35 the actions start at 0, 0.35 and 0.7
  // seconds. Each callback has its own copy of the action, because the list is gone by then.
  for (const PlayerAction& action : actions)
    room.after(std::exchange(delay, delay + intervalSeconds), seat,
               [&room, &seat, action] { perform(room, seat, action); });
}

}  // namespace

bool showAllVisuals(RoomServer& room) {
  constexpr double kActionSeconds = 0.35, kSuperWeaponSeconds = 7, kCatchSeconds = 0.13;
  std::vector<Seat*> bots;
  for (Seat& seat : room.seats)
    if (seat.isBot) bots.push_back(&seat);
  if (bots.empty()) return false;
  // At least two are needed, since the loop below uses the first two without a check.
  std::vector<PlayerAction> superWeapons = superWeaponActions();
  for (Seat* bot : bots) {
    performInTurn(room, *bot, quickActions(), kActionSeconds);
    // Only two, since they take long.
    performInTurn(room, *bot, {superWeapons[0], superWeapons[1]}, kSuperWeaponSeconds);
    // The next player starts one weapon further on: the first has weapons 0 and 1, the second 1
    // and 2.
    std::ranges::rotate(superWeapons, superWeapons.begin() + 1);
  }
  double delay = 0;
  for (const Value& kind : roomTable("fish")) {
    // The index comes from the delay before it grows, so with three players the first three
    // catches go to players 0, 1 and 2.
    Seat& bot = *bots[size_t(delay / kCatchSeconds) % bots.size()];
    room.after(delay += kCatchSeconds, bot,
               [&room, &bot, id = int(kind["id"].toInt())] { room.catchFishOfKind(bot, id); });
  }
  return true;
}
