/*
 * Holds the fixed rules of the two races and puts a player's race back to its start. A room finds
 * its rules by zone. The restart requests run through one shared handler, which takes the price
 * from the player's inventory and only then resets the race, so a player who can't pay keeps the
 * race as it was. The state of a race is split between item counts in the inventory and facts
 * about the player, and a restart has to reset both.
 */
#include "peer/room/Races.h"

#include <algorithm>
#include <array>

#include "peer/server/GameServer.h"

namespace {

// addRaceHandlers() picks these entries by position, so swapping them would swap the prices too.
// raceIn() hands out pointers into this array, which stay valid until the program ends.
const std::array<RaceRules, 2> kRaceRules{{{.zone = 5,
                                            .stateFact = "goldRace",
                                            .bulletsItem = "KVOR_MATCH_BULLET_ID",
                                            .scoreItem = "KVOR_MATCH_CREDITS_ID",
                                            .bonusEndTimeItem = "GoldRace_Addition",
                                            .endMessage = "FISH_MATCH_SCORE_AWARD_ACKC",
                                            .taskRequest = "fish_match_task_info",
                                            .caughtCountsFact = "goldRaceCaught",
                                            .taskRewardMessage = "FISH_MATCH_TASK_AWARD_ACKC"},
                                           {.zone = 9,
                                            .stateFact = "pointRace",
                                            .bulletsItem = "PointRace_Bullet",
                                            .scoreItem = "PointRace_Score",
                                            .bonusEndTimeItem = "PointRace_Addition",
                                            .endMessage = "FISH_SCORE_ZONE_AWARD_ACKC",
                                            .taskRequest = "fish_score_zone_task_info",
                                            .caughtCountsFact = "pointRaceCaught",
                                            .taskRewardMessage = "FISH_SCORE_ZONE_TASK_AWARD_ACKC",
                                            .usesCoins = false}}};

GameServer::Handler restartHandler(GameServer& game, const RaceRules& race, const char* currency,
                                   int64_t price, const Value& refusalFields) {
  // The handler outlives this call, so it holds copies of the rules, the price and the refusal. It
  // copies only the pointer `currency`, so that text must live on, as a literal does, and `game`
  // must outlive the handler.
  return game.withInventoryUpdate([=, &game](const Value&, Value replies) {
    // The player is looked up at each request, because one handler serves all players.
    Inventory& inventory = game.inventories[game.playerId()];
    int64_t& ownedAmount = inventory[idOf(currency)];
    if (ownedAmount < price) {
      // The refusal is written into the first prepared reply, so there must be at least one. The
      // price hasn't been taken yet.
      replies.at(replies.fields().front().name).merge(refusalFields);
      return replies;
    }
    // Having exactly the price is enough: 20 diamonds for a price of 20 leave 0. The reference
    // points into the inventory, so this is the payment itself.
    ownedAmount -= price;
    startRace(race, inventory, game.playerFacts);
    return replies;
  });
}

}  // namespace

const RaceRules* raceIn(int zone) {
  // Searches by the member `zone`: 9 finds the second entry, and 4 finds none and gives null.
  const auto found = std::ranges::find(kRaceRules, zone, &RaceRules::zone);
  return found == kRaceRules.end() ? nullptr : &*found;
}

// Doesn't look at the present state, so a race that is still running also goes back to 200 bullets
// and no points. Taking a price is left to the caller.
void startRace(const RaceRules& race, Inventory& inventory, Value& playerFacts) {
  constexpr int kStartBullets = 200;
  inventory[idOf(race.bulletsItem)] = kStartBullets;
  inventory[idOf(race.scoreItem)] = 0;
  inventory[idOf("PointRace_ScoreAdd")] = 0;
  playerFacts.set(race.stateFact, int(RaceRules::Running));
  // Without this, fish caught in the last race would still count for the tasks of the new one.
  playerFacts.erase(race.caughtCountsFact);
}

void addRaceHandlers(GameServer& game) {
  // The refusals differ because each reply has its own form: a number as the result here, and
  // false with a text in the other race.
  game.handlers["fish_match_restart"] =
      restartHandler(game, kRaceRules[0], "DIAMOND", 20, {{"result", 1}});
  game.handlers["fish_score_zone_restart"] =
      restartHandler(game, kRaceRules[1], "GOLD", 15000, {{"result", false}, {"msg", "金币不足"}});
}
