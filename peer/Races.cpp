#include "peer/Races.h"

#include <algorithm>
#include <array>

#include "peer/GameServer.h"

namespace {

const std::array<RaceRules, 2> kRules{{{.zone = 5,
                                        .stateFact = "goldRace",
                                        .bulletsItem = "KVOR_MATCH_BULLET_ID",
                                        .scoreItem = "KVOR_MATCH_CREDITS_ID",
                                        .bonusItem = "GoldRace_Addition",
                                        .endMessage = "FISH_MATCH_SCORE_AWARD_ACKC",
                                        .taskRequest = "fish_match_task_info",
                                        .caughtFact = "goldRaceCaught",
                                        .taskMessage = "FISH_MATCH_TASK_AWARD_ACKC"},
                                       {.zone = 9,
                                        .stateFact = "pointRace",
                                        .bulletsItem = "PointRace_Bullet",
                                        .scoreItem = "PointRace_Score",
                                        .bonusItem = "PointRace_Addition",
                                        .endMessage = "FISH_SCORE_ZONE_AWARD_ACKC",
                                        .taskRequest = "fish_score_zone_task_info",
                                        .caughtFact = "pointRaceCaught",
                                        .taskMessage = "FISH_SCORE_ZONE_TASK_AWARD_ACKC",
                                        .initialState = RaceRules::Over,
                                        .isForCoins = false}}};

GameServer::Handler restartHandler(GameServer& game, const RaceRules& race, const char* currency,
                                   int64_t price, const Value& refusal) {
  return game.withAccounting([=, &game](const Value&, Value replies) {
    Inventory& inventory = game.inventories[game.player()];
    int64_t& owned = inventory[idOf(currency)];
    if (owned < price) {
      replies.at(replies.fields().front().name).merge(refusal);
      return replies;
    }
    owned -= price;
    startRace(race, inventory, game.facts);
    return replies;
  });
}

}  // namespace

const RaceRules* raceIn(int zone) {
  const auto found = std::ranges::find(kRules, zone, &RaceRules::zone);
  return found == kRules.end() ? nullptr : &*found;
}

void startRace(const RaceRules& race, Inventory& inventory, Value& facts) {
  constexpr int kBullets = 200;
  inventory[idOf(race.bulletsItem)] = kBullets;
  inventory[idOf(race.scoreItem)] = 0;
  inventory[idOf("PointRace_ScoreAdd")] = 0;
  facts.set(race.stateFact, int(RaceRules::Running));
  facts.erase(race.caughtFact);
}

void addRaces(GameServer& game) {
  game.handlers["fish_match_restart"] =
      restartHandler(game, kRules[0], "DIAMOND", 20, {{"result", 1}});
  game.handlers["fish_score_zone_restart"] =
      restartHandler(game, kRules[1], "GOLD", 15000, {{"result", false}, {"msg", "金币不足"}});
}
