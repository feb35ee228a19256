// The monkey king's fight against the sea, which costs tokens. A small game beats four turtles, a
// big one four octopuses.
#include <algorithm>

#include "peer/room/ItemExchange.h"

namespace {

using Seat = RoomServer::Seat;

// The sailors are the beaten animals.
struct Fight {
  // The cost is in tokens for a single game. Both the cost and the score are multiplied by the
  // times played.
  int64_t cost, sailorType, score;  // the score is for four equal sailors
};
constexpr int kBeatenSailorCount = 4;
// The order matters: type 1 is the small game and type 2 the big one, and startFight uses the type
// minus 1 as the index.
constexpr Fight kFights[] = {{1000, 3, 1500}, {10'000, 5, 9000}};

void startFight(RoomServer& room, Seat& seat, const Value& request) {
  // The type becomes an index, so it must stay within 1 and 2: a 0 turns into 1 and a 7 into 2.
  // The multiple is held between 1 and 5 in the same way.
  const int64_t fightType = std::clamp<int64_t>(request["fightSeaType"].toInt(), 1, 2),
                times = std::clamp<int64_t>(request["fightSeaResultMultipleTimes"].toInt(), 1, 5);
  const Fight& fight = kFights[fightType - 1];
  // The big game played three times costs 30,000 tokens and is worth a score of 27,000.
  Value reply = exchangeItems(room.inventory(seat), {{idOf("Monkey_Ling"), -fight.cost * times}});
  const bool isStarted = bool(reply);
  // The failed result is replaced by a record with a text, so that the fields below can be added
  // to it.
  if (!isStarted) reply = {{"msg", "猴令不足"}};
  reply.merge({{"result", isStarted},
               {"fightSeaType", fightType},
               {"fightSeaResultSailorType", fight.sailorType},
               {"fightSeaResultSameNum", kBeatenSailorCount},
               {"fightSeaResultMultipleTimes", times}});
  room.setFact("sea", {{"state", isStarted ? fightType : 0},
                       {"sailor", fight.sailorType},
                       {"beaten", kBeatenSailorCount},
                       {"times", times}});
  room.setFact("seaWon", {{"times", times}, {"score", fight.score * times}});
  room.sendWithTotals(seat, "FISH_MONKEY_FIGHT_SEA_START_ACKC", reply);
}

// Pays the stored score and then clears the fact, so a second request finds nothing to pay.
// Without a stored win, the result is false, the score 0 and the multiple 1.
void openReward(RoomServer& room, Seat& seat, const Value&) {
  const Value reward = room.fact("seaWon");
  Value reply =
      exchangeItems(room.inventory(seat), {{idOf("monkey_Integral"), reward["score"].toInt()}});
  reply.merge(
      {{"result", bool(reward)}, {"fightSeaResultMultipleTimes", reward["times"].toInt(1)}});
  room.setFact("seaWon", {});
  room.sendWithTotals(seat, "FISH_MONKEY_FIGHT_SEA_OPEN_ACKC", reply);
}

const bool areHandlersRegistered = RoomServer::registerHandlers(
    {{"fish_monkey_fight_sea_start", startFight}, {"fish_monkey_fight_sea_open", openReward}});

}  // namespace
