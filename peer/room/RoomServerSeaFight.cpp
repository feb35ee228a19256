// The monkey king's fight against the sea, which costs tokens. A small game beats four turtles, a
// big one four octopuses.
#include <algorithm>

#include "peer/room/ItemExchange.h"

namespace {

using Seat = RoomServer::Seat;

struct Fight {
  int64_t cost, sailor, score;  // the score is for four equal sailors
};
constexpr int kBeaten = 4;
constexpr Fight kFights[] = {{1000, 3, 1500}, {10'000, 5, 9000}};

void start(RoomServer& room, Seat& seat, const Value& request) {
  const int64_t type = std::clamp<int64_t>(request["fightSeaType"].toInt(), 1, 2),
                times = std::clamp<int64_t>(request["fightSeaResultMultipleTimes"].toInt(), 1, 5);
  const Fight& fight = kFights[type - 1];
  Value reply = exchangeItems(room.inventory(seat), {{idOf("Monkey_Ling"), -fight.cost * times}});
  const bool begins = bool(reply);
  if (!begins) reply = {{"msg", "猴令不足"}};
  reply.merge({{"result", begins},
               {"fightSeaType", type},
               {"fightSeaResultSailorType", fight.sailor},
               {"fightSeaResultSameNum", kBeaten},
               {"fightSeaResultMultipleTimes", times}});
  room.setFact("sea", {{"state", begins ? type : 0},
                       {"sailor", fight.sailor},
                       {"beaten", kBeaten},
                       {"times", times}});
  room.setFact("seaWon", {{"times", times}, {"score", fight.score * times}});
  room.sendWithTotals(seat, "FISH_MONKEY_FIGHT_SEA_START_ACKC", reply);
}

void open(RoomServer& room, Seat& seat, const Value&) {
  const Value won = room.fact("seaWon");
  Value reply =
      exchangeItems(room.inventory(seat), {{idOf("monkey_Integral"), won["score"].toInt()}});
  reply.merge({{"result", bool(won)}, {"fightSeaResultMultipleTimes", won["times"].toInt(1)}});
  room.setFact("seaWon", {});
  room.sendWithTotals(seat, "FISH_MONKEY_FIGHT_SEA_OPEN_ACKC", reply);
}

const bool fights = RoomServer::registerHandlers(
    {{"fish_monkey_fight_sea_start", start}, {"fish_monkey_fight_sea_open", open}});

}  // namespace
