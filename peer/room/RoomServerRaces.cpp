// Races: the player starts with a number of bullets. When they are used up, he is paid for his
// score.
#include <algorithm>
#include <cmath>

#include "engine/core/Clock.h"
#include "peer/room/ItemExchange.h"

namespace {

// The client's request can't cut a race short, because endRaceIfOver itself checks the state and
// the remaining bullets.
const bool areHandlersRegistered = RoomServer::registerHandlers({
    {"fish_match_score",
     [](RoomServer& room, RoomServer::Seat& seat, const Value&) { room.endRaceIfOver(seat); }},
});

constexpr double kLastHitDelay = 3;  // s until the last bullet must have hit

// --- The whales: they give bullets, a higher reward, or a bonus for a limited time ---

void catchWhale(RoomServer& room, RoomServer::Seat& seat, const RoomServer::Fish& fish) {
  constexpr int64_t kBonusSeconds = 15;
  // Each row links a fish type to the item whose count stores the end of the bonus, and to the
  // message field that reports this end.
  constexpr struct {
    const char *type, *endTimeItem, *endTimeField;
  } kBonuses[] = {{"EFT_TimeAdd", "PointRace_Addition", "timeWhaleEndTime"},
                  {"EFT_GoldTimeAdd", "GoldRace_Addition", "timeAddScoreFishEndTime"},
                  {"EFT_FiringRate", "GoldRace_FiringRate", "timeFireRateFishEndTime"}};
  const std::string type = room.typeName(fish);
  // The points are counted before a new bonus is stored, so a whale doesn't profit from the bonus
  // that it brings itself.
  Value message = room.giveRacePoints(seat, room.baseValue(fish));
  room.giveDrops(seat, fish, message);
  message.merge({{"seat", seat.number},
                 {"fishId", fish.id},
                 {"fishType", idOf(type)},
                 {"bulletLevel", RoomServer::cannonLevel(seat)}});
  // Two of the registered types have no row here. They give just points and drops.
  for (const auto& [whaleType, endTimeItem, endTimeField] : kBonuses)
    if (type == whaleType) {
      // A new bonus replaces the old end time and isn't added to it: a second whale caught with 5
      // s left gives 15 s, not 20 s. The time is in seconds, as giveRacePoints expects it.
      const int64_t endsAt = wallMillis() / 1000 + kBonusSeconds;
      room.inventory(seat)[idOf(endTimeItem)] = endsAt;
      message.set(endTimeField, endsAt);
    }
  // These two types also pay coins, and they are reported with a different message.
  const bool paysCoins = type == "EFT_GoldTimeAdd" || type == "EFT_FiringRate";
  // The field gets the new balance, not the amount won.
  if (paysCoins) message.set("gold", room.gold(seat) += room.fishValue(fish, seat));
  room.broadcast(paysCoins ? "KVOR_MATCH_FISH_CATCH_ACKC" : "KVOR_SCORE_WHALE_FISH_CATCH_ACKC",
                 message);
}

const bool areCatchesRegistered =
    RoomServer::registerCatchHandlers({{"EFT_MatchAmmo", catchWhale},
                                       {"EFT_IntegralAdd", catchWhale},
                                       {"EFT_TimeAdd", catchWhale},
                                       {"EFT_GoldTimeAdd", catchWhale},
                                       {"EFT_FiringRate", catchWhale}});

}  // namespace

Value RoomServer::giveRacePoints(const Seat& seat, int64_t points) {
  Value message = Value::record();
  // Outside a race the caller still gets an empty record that it can fill.
  if (!race_) return message;
  const bool hasBonus = inventory(seat)[idOf(race_->bonusEndTimeItem)] > wallMillis() / 1000;
  // The bonus is half as much again. Multiplying first keeps this in whole numbers: 5 points
  // become 15 / 2 = 7 with the bonus and stay 5 without it.
  const int64_t wonPoints = points * (hasBonus ? 3 : 2) / 2;
  addAndListItems(inventory(seat), {{race_->scoreItem, wonPoints}}, message);
  // The parameter is const, so the score is changed through the room's own list of seats.
  seats[size_t(seat.number)].shownScore += wonPoints;
  return message;
}

// If the player comes back without bullets, the race ends.
void RoomServer::joinRace(Seat& seat) {
  // Only a race that is free to start is started. A player who returns to a running race goes on
  // with the bullets he has left. The caller must make sure that race_ is set.
  if (fact(race_->stateFact).toInt() == RaceRules::FreeToStart)
    startRace(*race_, inventory(seat), gameServer_.playerFacts);
  if (race_->usesCoins) countForLobbyTasks(seat, {"coinRace"});
  after(kLastHitDelay, seat, [this, &seat] { endRaceIfOver(seat); });
}

void RoomServer::spendRaceBullets(Seat& seat, int propId) {
  if (!race_ || seat.isBot) return;
  int64_t& remainingBullets = inventory(seat)[idOf(race_->bulletsItem)];
  // The count must stop at exactly 0, because zero means used up here and in endRaceIfOver. With 3
  // bullets left and a shot that costs 5, a plain subtraction would give -2 and the race would go
  // on.
  remainingBullets = std::max<int64_t>(
      0, remainingBullets - std::llround(cannonSkin(seat).shotRules(propId).costMuti));
  // The last bullets are still on their way and may score, so the end is checked only after the
  // delay.
  if (!remainingBullets) after(kLastHitDelay, seat, [this, &seat] { endRaceIfOver(seat); });
}

// Counts the fish for the player's tasks. A complete task gives points.
void RoomServer::countRaceCatch(Seat& seat, int kindId) {
  if (!race_ || seat.isBot) return;
  const Value replies = repliesFromFile(race_->taskRequest);
  for (const Value& task : replies.fields().front().value["taskInfo"]) {
    // The new count includes this fish. With a goal of 10, the tenth fish brings the reward, and
    // the eleventh is skipped by the check below, so the reward is paid once.
    const int64_t caughtFishCount = task["alreadyKillCount"].toInt() + 1,
                  goal = task["needKillCount"].toInt();
    if (task["fishKindId"] != kindId || caughtFishCount > goal) continue;
    // The fact holds the counts of all tasks by id. It is read, changed and stored as a whole, so
    // that the other tasks keep their counts.
    Value catchCountsByTask = fact(race_->caughtCountsFact);
    catchCountsByTask.set(task["taskId"].toText(), caughtFishCount);
    setFact(race_->caughtCountsFact, catchCountsByTask);
    if (caughtFishCount < goal) continue;
    Value award{{"taskType", 1}, {"taskId", task["taskId"]}};
    addAndListItems(inventory(seat), {{race_->scoreItem, 50}}, award, "growId", "growValue");
    send(seat, race_->taskRewardMessage, award);
  }
}

// Called on request, after joining and after the last bullet, so it may run several times for one
// race. It does nothing unless the race is running and the bullets are gone. Without a client the
// race stays open, and joinRace checks it again when the player returns.
void RoomServer::endRaceIfOver(Seat& seat) {
  const bool isRunning = race_ && fact(race_->stateFact).toInt() == RaceRules::Running;
  if (!isRunning || !seat.client || inventory(seat)[idOf(race_->bulletsItem)]) return;
  // The state changes before the payment, so a later call finds the race over and doesn't pay
  // again.
  setFact(race_->stateFact, int(RaceRules::Over));
  constexpr int64_t kCoinsPerPoint = 100, kMaxBonusPercent = 5;
  const int64_t points = inventory(seat)[idOf(race_->scoreItem)],
                bonusPercent =
                    std::min(inventory(seat)[idOf("PointRace_ScoreAdd")], kMaxBonusPercent);
  Value award{{"seat", seat.number}};
  // Each point is worth 100 coins, plus a bonus of at most 5 percent. 200 points with the full
  // bonus give 100 * 200 * 105 / 100 = 21,000 coins. The division comes last, so that no percent
  // is lost.
  addAndListItems(inventory(seat),
                  {{"GOLD", kCoinsPerPoint * points * (100 + bonusPercent) / 100}, {"DIAMOND", 5}},
                  award, "firstGrowIds", "firstValues");
  send(seat, race_->endMessage, award);
}
