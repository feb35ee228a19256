// The rewards for the time that players spend in rooms, in stages.
#include "engine/core/Clock.h"
#include "peer/PeerTables.h"
#include "peer/room/RoomServer.h"

namespace {

using Seat = RoomServer::Seat;

constexpr int64_t kStageMinutes[] = {2, 10, 20, 30, 60};
constexpr const char *kClaimedStages = "onlineStages", *kStageEndsAt = "onlineEnds";

// The current stage and the seconds that are left. Both are 0 if all rewards are claimed.
Value progress(RoomServer& room) {
  const size_t claimedStages = size_t(room.fact(kClaimedStages).toInt());
  if (claimedStages == std::size(kStageMinutes)) return {{"curProgress", 0}, {"leftTime", 0}};
  if (!room.fact(kStageEndsAt)) {
    const int64_t minutes =
        kStageMinutes[claimedStages] - (claimedStages ? kStageMinutes[claimedStages - 1] : 0);
    room.setFact(kStageEndsAt, wallMillis() / 1000 + minutes * 60);
  }
  const int64_t secondsLeft = room.fact(kStageEndsAt).toInt() - wallMillis() / 1000;
  return {{"curProgress", claimedStages + 1}, {"leftTime", std::max<int64_t>(0, secondsLeft)}};
}

// The reward grows with the VIP level and the cannon level.
int64_t rewardOf(RoomServer& room, const Seat& seat, size_t stage) {
  Inventory& inventory = room.inventory(seat);
  const Value vipRow = lobbyRow("GameVip", "level", inventory[idOf("VIP")]);
  const int64_t base = kStageMinutes[stage - 1] * 1000, percent = vipRow["percent"].toInt(),
                cannonBonus = base * inventory[idOf("KVOR_GUN_LV")] / 5000 / 100 * 100;
  return (base * percent / 100 + cannonBonus) / 100 * 100;
}

const bool online = RoomServer::registerHandlers({
    {"game_time_progress_reward",
     [](RoomServer& room, Seat& seat, const Value& request) {
       const Value status = progress(room), &stage = status["curProgress"];
       if (stage == 0 || !(request["id"] == stage) || status["leftTime"].toInt() > 0)
         return room.send(seat, "GAME_TIME_PROGRESS_REWARD_ACKC",
                          {{"result", false}, {"tip", "领取档次错误"}});
       const int64_t won = rewardOf(room, seat, size_t(stage.toInt()));
       room.setFact(kClaimedStages, stage);
       room.setFact(kStageEndsAt, {});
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
  for (const int64_t minutes : kStageMinutes)
    stages.push({{"time", minutes * 60}, {"growValue", Value::list({minutes * 1000})}});
  Value info = progress(*this);
  info.set("gameTimeRewards", stages);
  send(seat, "GAME_TIME_PROGRESS_INFO_ACKC", info);
}
