// The monkey king's fight against the sea, which costs tokens. A small game beats four turtles, a
// big one four octopuses.
#include <algorithm>

#include "peer/room/ItemExchange.h"

namespace {

using Seat = RoomServer::Seat;

struct Fight {
  int64_t cost, sailor, score;  // the score is for four equal sailors
};
constexpr int kBeatenSailors = 4;
constexpr Fight kFights[] = {{1000, 3, 1500}, {10'000, 5, 9000}};

void startFight(RoomServer& room, Seat& seat, const Value& request) {
  const int64_t type = std::clamp<int64_t>(request["fightSeaType"].toInt(), 1, 2),
                times = std::clamp<int64_t>(request["fightSeaResultMultipleTimes"].toInt(), 1, 5);
  const Fight& fight = kFights[type - 1];
  Value reply = exchangeItems(room.inventory(seat), {{idOf("Monkey_Ling"), -fight.cost * times}});
  const bool isStarted = bool(reply);
  if (!isStarted) reply = {{"msg", "猴令不足"}};
  reply.merge({{"result", isStarted},
               {"fightSeaType", type},
               {"fightSeaResultSailorType", fight.sailor},
               {"fightSeaResultSameNum", kBeatenSailors},
               {"fightSeaResultMultipleTimes", times}});
  room.setFact("sea", {{"state", isStarted ? type : 0},
                       {"sailor", fight.sailor},
                       {"beaten", kBeatenSailors},
                       {"times", times}});
  room.setFact("seaWon", {{"times", times}, {"score", fight.score * times}});
  room.sendWithTotals(seat, "FISH_MONKEY_FIGHT_SEA_START_ACKC", reply);
}

void openReward(RoomServer& room, Seat& seat, const Value&) {
  const Value won = room.fact("seaWon");
  Value reply =
      exchangeItems(room.inventory(seat), {{idOf("monkey_Integral"), won["score"].toInt()}});
  reply.merge({{"result", bool(won)}, {"fightSeaResultMultipleTimes", won["times"].toInt(1)}});
  room.setFact("seaWon", {});
  room.sendWithTotals(seat, "FISH_MONKEY_FIGHT_SEA_OPEN_ACKC", reply);
}

const bool fights = RoomServer::registerHandlers(
    {{"fish_monkey_fight_sea_start", startFight}, {"fish_monkey_fight_sea_open", openReward}});

}  // namespace
