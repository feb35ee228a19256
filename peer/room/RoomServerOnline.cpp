// The rewards for the time that players spend in rooms, in stages.
#include "engine/core/Clock.h"
#include "peer/PeerTables.h"
#include "peer/room/RoomServer.h"

namespace {

using Seat = RoomServer::Seat;

constexpr int64_t kMinutes[] = {2, 10, 20, 30, 60};
constexpr const char *kTaken = "onlineStages", *kEnds = "onlineEnds";

// The current stage and the seconds that are left. Both are 0 if all rewards are claimed.
Value progress(RoomServer& room) {
  const size_t taken = size_t(room.fact(kTaken).toInt());
  if (taken == std::size(kMinutes)) return {{"curProgress", 0}, {"leftTime", 0}};
  if (!room.fact(kEnds)) {
    const int64_t minutes = kMinutes[taken] - (taken ? kMinutes[taken - 1] : 0);
    room.setFact(kEnds, wallMillis() / 1000 + minutes * 60);
  }
  const int64_t left = room.fact(kEnds).toInt() - wallMillis() / 1000;
  return {{"curProgress", taken + 1}, {"leftTime", std::max<int64_t>(0, left)}};
}

// The reward grows with the VIP level and the cannon level.
int64_t rewardOf(RoomServer& room, const Seat& seat, size_t stage) {
  Inventory& inventory = room.inventory(seat);
  const Value member = lobbyRow("GameVip", "level", inventory[idOf("VIP")]);
  const int64_t base = kMinutes[stage - 1] * 1000, percent = member["percent"].toInt(),
                gun = base * inventory[idOf("KVOR_GUN_LV")] / 5000 / 100 * 100;
  return (base * percent / 100 + gun) / 100 * 100;
}

const bool online = RoomServer::registerHandlers({
    {"game_time_progress_reward",
     [](RoomServer& room, Seat& seat, const Value& request) {
       const Value now = progress(room), &stage = now["curProgress"];
       if (stage == 0 || !(request["id"] == stage) || now["leftTime"].toInt() > 0)
         return room.send(seat, "GAME_TIME_PROGRESS_REWARD_ACKC",
                          {{"result", false}, {"tip", "领取档次错误"}});
       const int64_t won = rewardOf(room, seat, size_t(stage.toInt()));
       room.setFact(kTaken, stage);
       room.setFact(kEnds, {});
       Value reply = progress(room);
       reply.merge({{"result", true},
                    {"growId", Value::list({idOf("GOLD")})},
                    {"growValue", Value::list({won})},
                    {"gold", room.gold(seat) += won}});
       room.send(seat, "GAME_TIME_PROGRESS_REWARD_ACKC", reply);
     }},
});

}  // namespace

void RoomServer::sendOnlineRewards(const Seat& seat) {
  Value stages = Value::list();
  for (const int64_t minutes : kMinutes)
    stages.push({{"time", minutes * 60}, {"growValue", Value::list({minutes * 1000})}});
  Value info = progress(*this);
  info.set("gameTimeRewards", stages);
  send(seat, "GAME_TIME_PROGRESS_INFO_ACKC", info);
}
