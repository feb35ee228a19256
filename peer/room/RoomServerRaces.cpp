// Races: the player starts with a number of bullets. When they are used up, he is paid for his
// score.
#include <algorithm>
#include <cmath>

#include "engine/core/Clock.h"
#include "peer/room/ItemExchange.h"

namespace {

const bool score = RoomServer::registerHandlers({
    {"fish_match_score",
     [](RoomServer& room, RoomServer::Seat& seat, const Value&) { room.endRace(seat); }},
});

constexpr double kLastHitDelay = 3;  // s until the last bullet must have hit

// --- The whales: they give bullets, a higher reward, or a bonus for a limited time ---

void catchWhale(RoomServer& room, RoomServer::Seat& seat, const RoomServer::Fish& fish) {
  constexpr int64_t kBonusSeconds = 15;
  constexpr struct {
    const char *type, *item, *field;
  } kBonuses[] = {{"EFT_TimeAdd", "PointRace_Addition", "timeWhaleEndTime"},
                  {"EFT_GoldTimeAdd", "GoldRace_Addition", "timeAddScoreFishEndTime"},
                  {"EFT_FiringRate", "GoldRace_FiringRate", "timeFireRateFishEndTime"}};
  const std::string type = room.type(fish);
  Value message = room.scoreInRace(seat, room.points(fish));
  room.drop(seat, fish, message);
  message.merge({{"seat", seat.number},
                 {"fishId", fish.id},
                 {"fishType", idOf(type)},
                 {"bulletLevel", RoomServer::level(seat)}});
  for (const auto& [giver, item, field] : kBonuses)
    if (type == giver) {
      const int64_t ends = wallMillis() / 1000 + kBonusSeconds;
      room.inventory(seat)[idOf(item)] = ends;
      message.set(field, ends);
    }
  const bool isForCoins = type == "EFT_GoldTimeAdd" || type == "EFT_FiringRate";
  if (isForCoins) message.set("gold", room.gold(seat) += room.fishValue(fish, seat));
  room.broadcast(isForCoins ? "KVOR_MATCH_FISH_CATCH_ACKC" : "KVOR_SCORE_WHALE_FISH_CATCH_ACKC",
                 message);
}

const bool whales = RoomServer::registerCatches({{"EFT_MatchAmmo", catchWhale},
                                                 {"EFT_IntegralAdd", catchWhale},
                                                 {"EFT_TimeAdd", catchWhale},
                                                 {"EFT_GoldTimeAdd", catchWhale},
                                                 {"EFT_FiringRate", catchWhale}});

}  // namespace

Value RoomServer::scoreInRace(const Seat& seat, int64_t points) {
  Value score = Value::record();
  if (!race_) return score;
  const bool hasBonus = inventory(seat)[idOf(race_->bonusItem)] > wallMillis() / 1000;
  const int64_t wonPoints = points * (hasBonus ? 3 : 2) / 2;
  addItems(inventory(seat), {{race_->scoreItem, wonPoints}}, score);
  return score;
}

// If the player comes back without bullets, the race ends.
void RoomServer::joinRace(Seat& seat) {
  if (fact(race_->stateFact).toInt(race_->initialState) == RaceRules::Free)
    startRace(*race_, inventory(seat), server_.facts);
  after(kLastHitDelay, seat, [this, &seat] { endRace(seat); });
}

void RoomServer::useBullets(Seat& seat, int prop) {
  if (!race_ || seat.isBot) return;
  int64_t& remaining = inventory(seat)[idOf(race_->bulletsItem)];
  remaining = std::max<int64_t>(0, remaining - std::llround(skin(seat).shots(prop).costMuti));
  if (!remaining) after(kLastHitDelay, seat, [this, &seat] { endRace(seat); });
}

// Counts the fish for the player's tasks. A complete task gives points.
void RoomServer::countRaceTask(Seat& seat, int kind) {
  if (!race_ || seat.isBot) return;
  const Value replies = repliesFromFile(race_->taskRequest);
  for (const Value& task : replies.fields().front().value["taskInfo"]) {
    const int64_t caughtCount = task["alreadyKillCount"].toInt() + 1,
                  goal = task["needKillCount"].toInt();
    if (task["fishKindId"] != kind || caughtCount > goal) continue;
    Value caught = fact(race_->caughtFact);
    caught.set(task["taskId"].toText(), caughtCount);
    setFact(race_->caughtFact, caught);
    if (caughtCount < goal) continue;
    Value award{{"taskType", 1}, {"taskId", task["taskId"]}};
    addItems(inventory(seat), {{race_->scoreItem, 50}}, award, "growId", "growValue");
    send(seat, race_->taskMessage, award);
  }
}

void RoomServer::endRace(Seat& seat) {
  const bool runs = race_ && fact(race_->stateFact).toInt() == RaceRules::Running;
  if (!runs || !seat.client || inventory(seat)[idOf(race_->bulletsItem)]) return;
  setFact(race_->stateFact, int(RaceRules::Over));
  constexpr int64_t kPoint = 100, kMaxBonus = 5;  // in coins, and in percent
  const int64_t points = inventory(seat)[idOf(race_->scoreItem)],
                bonus = std::min(inventory(seat)[idOf("PointRace_ScoreAdd")], kMaxBonus);
  Value award{{"seat", seat.number}};
  addItems(inventory(seat), {{"GOLD", kPoint * points * (100 + bonus) / 100}, {"DIAMOND", 5}},
           award, "firstGrowIds", "firstValues");
  send(seat, race_->endMessage, award);
}
