#include "peer/room/AllVisuals.h"

#include <algorithm>

#include "peer/PeerTables.h"
#include "peer/room/RoomServer.h"

namespace {

using Seat = RoomServer::Seat;

struct Action {
  const char* request;
  Value record;
  int item = 0;  // the item that it uses up
};

std::vector<Action> smallActions() {
  std::vector<Action> actions;
  for (const Value& item : roomTable("items")) {
    const int id = idOf(item["id"].toText());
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

std::vector<Action> beamActions() {
  std::vector<Action> actions;
  for (const Value& item : roomTable("items"))
    if (const int id = idOf(item["id"].toText()); item["beam"])
      actions.push_back({"fish_super_weapons_use", {{"superWeaponsType", id}, {"angle", -80}}, id});
  return actions;
}

void perform(RoomServer& room, Seat& seat, Action action) {
  if (action.item) ++room.inventory(seat)[action.item];
  const Value fish = Value::list({room.fish.empty() ? 0 : room.fish.begin()->first});
  action.record.set("attackFishId", fish);
  RoomServer::handlers().at(action.request)(room, seat, action.record);
}

void performInTurn(RoomServer& room, Seat& seat, const std::vector<Action>& actions,
                   double stepSeconds) {
  double delay = 0;
  for (const Action& action : actions)
    room.after(std::exchange(delay, delay + stepSeconds), seat,
               [&room, &seat, action] { perform(room, seat, action); });
}

}  // namespace

bool showAllVisuals(RoomServer& room) {
  constexpr double kActionSeconds = 0.35, kBeamSeconds = 7, kCatchSeconds = 0.13;
  std::vector<Seat*> bots;
  for (Seat& seat : room.seats)
    if (seat.isBot) bots.push_back(&seat);
  if (bots.empty()) return false;
  std::vector<Action> beams = beamActions();
  for (Seat* bot : bots) {
    performInTurn(room, *bot, smallActions(), kActionSeconds);
    performInTurn(room, *bot, {beams[0], beams[1]}, kBeamSeconds);  // they take long
    std::ranges::rotate(beams, beams.begin() + 1);
  }
  double delay = 0;
  for (const Value& kind : roomTable("fish")) {
    Seat& bot = *bots[size_t(delay / kCatchSeconds) % bots.size()];
    room.after(delay += kCatchSeconds, bot,
               [&room, &bot, id = int(kind["id"].toInt())] { room.catchKind(bot, id); });
  }
  return true;
}
