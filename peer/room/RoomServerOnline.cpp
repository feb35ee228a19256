// The rewards for the time that players spend in rooms, in stages.
#include "engine/core/Clock.h"
#include "peer/room/RoomServer.h"
#include "peer/server/PeerTables.h"

namespace {

using Seat = RoomServer::Seat;

// These are counted from the start of the first stage, not from the end of the one before. The
// stages themselves last 2, 8, 10, 10 and 30 minutes.
constexpr int64_t kStageEndMinutes[] = {2, 10, 20, 30, 60};
constexpr const char *kClaimedStagesFact = "onlineStages", *kStageEndFact = "onlineEnds";

// The current stage and the seconds that are left. Both are 0 if all rewards are claimed.
Value currentStage(RoomServer& room) {
  const Value today = room.fact("today");
  const size_t claimedStageCount = size_t(today[kClaimedStagesFact].toInt());
  // This must come before the array is read, since the count would then index past its end.
  if (claimedStageCount == std::size(kStageEndMinutes))
    return {{"curProgress", 0}, {"leftTime", 0}};
  int64_t endsAt = today[kStageEndFact].toInt();
  // No stored end means that the stage hasn't begun, so this call starts it. With one stage
  // claimed, it lasts 10 - 2 = 8 minutes. The end is saved so that later calls count down to the
  // same moment instead of starting again.
  if (!endsAt) {
    const int64_t minutes = kStageEndMinutes[claimedStageCount] -
                            (claimedStageCount ? kStageEndMinutes[claimedStageCount - 1] : 0);
    endsAt = wallMillis() / 1000 + minutes * 60;
    room.setDailyFact(kStageEndFact, endsAt);
  }
  const int64_t secondsLeft = endsAt - wallMillis() / 1000;
  return {{"curProgress", claimedStageCount + 1}, {"leftTime", std::max<int64_t>(0, secondsLeft)}};
}

// The reward grows with the VIP level and the cannon level.
int64_t stageReward(RoomServer& room, const Seat& seat, size_t stageNumber) {
  Inventory& inventory = room.inventory(seat);
  const Value vipRow = lobbyRow("GameVip", "level", inventory[idOf("VIP")]);
  // Whole-number division rounds each part down to hundreds. For stage 2 with 150 percent and a
  // cannon level of 1230, the base is 10000 and the bonus 2460, cut to 2400, which gives 17400.
  const int64_t baseReward = kStageEndMinutes[stageNumber - 1] * 1000,
                vipPercent = vipRow["percent"].toInt(),
                cannonBonus = baseReward * inventory[idOf("KVOR_GUN_LV")] / 5000 / 100 * 100;
  return (baseReward * vipPercent / 100 + cannonBonus) / 100 * 100;
}

const bool areHandlersRegistered = RoomServer::registerHandlers({
    {"game_time_progress_reward",
     [](RoomServer& room, Seat& seat, const Value& request) {
       const Value stage = currentStage(room), &stageNumber = stage["curProgress"];
       // Stage 0 must be refused here, or a request with the id 0 would match it and stageReward()
       // would read before the start of the array.
       if (stageNumber == 0 || !(request["id"] == stageNumber) || stage["leftTime"].toInt() > 0) {
         room.send(seat, "GAME_TIME_PROGRESS_REWARD_ACKC",
                   {{"result", false}, {"tip", "领取档次错误"}});
         return room.sendOnlineRewards(seat);  // the stages have begun again at midnight
       }
       const int64_t reward = stageReward(room, seat, size_t(stageNumber.toInt()));
       // Stages are claimed in order, so the number of this one is also the count of those
       // claimed.
       room.setDailyFact(kClaimedStagesFact, stageNumber);
       // The old end has passed and must go before currentStage() is called again. That call then
       // starts the next stage, which could otherwise be claimed at once.
       room.setDailyFact(kStageEndFact, {});
       Value reply = currentStage(room);
       reply.merge({{"result", true},
                    {"growId", Value::list({idOf("GOLD")})},
                    {"growValue", Value::list({reward})},
                    {"gold", room.gold(seat) += reward}});
       room.send(seat, "GAME_TIME_PROGRESS_REWARD_ACKC", reply);
     }},
});

}  // namespace

void RoomServer::sendOnlineRewards(const Seat& seat) {
  Value stages = Value::list();
  // The list shows the plain amounts, without the VIP percentage and the cannon bonus of
  // stageReward().
  for (const int64_t endMinutes : kStageEndMinutes)
    stages.push({{"time", endMinutes * 60}, {"growValue", Value::list({endMinutes * 1000})}});
  // If no stage is running, this also starts the next one.
  Value info = currentStage(*this);
  info.set("gameTimeRewards", stages);
  send(seat, "GAME_TIME_PROGRESS_INFO_ACKC", info);
}
