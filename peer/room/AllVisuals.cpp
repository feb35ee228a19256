#include "peer/room/AllVisuals.h"

#include <algorithm>

#include "peer/PeerTables.h"
#include "peer/room/RoomServer.h"

namespace {

using Seat = RoomServer::Seat;

struct Deed {
  const char* request;
  Value record;
  int item = 0;  // the item that it uses up
};

std::vector<Deed> smallDeeds() {
  std::vector<Deed> deeds;
  for (const Value& item : roomTable("items")) {
    const int id = idOf(item["id"].toText());
    if (item["torpedoAnim"]) deeds.push_back({"fish_use_torpedo", {{"torpedoTypeId", id}}, id});
    if (item["description"]) deeds.push_back({"kvor_user_prop", {{"propType", id}}, id});
  }
  for (const char* name :
       {"Nine_Thunder_Jade", "Tonifying_God_stone", "GOLDEN_CUDGEL_ID", "YunLong_Jade"})
    deeds.push_back({"fish_use_torpedo", {{"torpedoTypeId", idOf(name)}}, idOf(name)});
  for (const Value& skin : roomTable("skins"))
    deeds.push_back({"fish_switch_cannon_type", {{"cannonType", idOf(skin["growId"].toText())}}});
  for (const Value& wing : roomTable("wings"))
    deeds.push_back({"fish_switch_wing", {{"wingId", idOf(wing["growId"].toText())}}});
  for (const Value& skill : roomTable("energy-skills"))
    deeds.push_back({"kvor_use_energy_skill", {{"energySkillType", skill["id"]}}});
  return deeds;
}

std::vector<Deed> allBeams() {
  std::vector<Deed> deeds;
  for (const Value& item : roomTable("items"))
    if (const int id = idOf(item["id"].toText()); item["beam"])
      deeds.push_back({"fish_super_weapons_use", {{"superWeaponsType", id}, {"angle", -80}}, id});
  return deeds;
}

void act(RoomServer& room, Seat& seat, Deed deed) {
  if (deed.item) ++room.inventory(seat)[deed.item];
  const Value fish = Value::list({room.fish.empty() ? 0 : room.fish.begin()->first});
  deed.record.set("attackFishId", fish);
  RoomServer::handlers().at(deed.request)(room, seat, deed.record);
}

void actInTurn(RoomServer& room, Seat& seat, const std::vector<Deed>& deeds, double each) {
  double at = 0;
  for (const Deed& deed : deeds)
    room.after(std::exchange(at, at + each), seat, [&room, &seat, deed] { act(room, seat, deed); });
}

}  // namespace

bool showAllVisuals(RoomServer& room) {
  constexpr double kDeed = 0.35, kBeam = 7, kCatch = 0.13;
  std::vector<Seat*> bots;
  for (Seat& seat : room.seats)
    if (seat.isBot) bots.push_back(&seat);
  if (bots.empty()) return false;
  std::vector<Deed> beams = allBeams();
  for (Seat* bot : bots) {
    actInTurn(room, *bot, smallDeeds(), kDeed);
    actInTurn(room, *bot, {beams[0], beams[1]}, kBeam);  // they take long
    std::ranges::rotate(beams, beams.begin() + 1);
  }
  double at = 0;
  for (const Value& kind : roomTable("fish")) {
    Seat& bot = *bots[size_t(at / kCatch) % bots.size()];
    room.after(at += kCatch, bot,
               [&room, &bot, id = int(kind["id"].toInt())] { room.catchKind(bot, id); });
  }
  return true;
}
