// Races: the player starts with a number of bullets. When they are used up, he is paid for his
// score.
#include <algorithm>
#include <cmath>

#include "peer/room/ItemExchange.h"

namespace {

const bool score = RoomServer::registerHandlers({
    {"fish_match_score",
     [](RoomServer& room, RoomServer::Seat& seat, const Value&) { room.endRace(seat); }},
});

constexpr double kLastShot = 3;  // s until the last bullet must have hit

}  // namespace

// If the player comes back without bullets, the race ends.
void RoomServer::joinRace(Seat& seat) {
  if (fact(race_->state).toInt(race_->first) == RaceRules::Free)
    startRace(*race_, inventory(seat), server_.facts);
  after(kLastShot, seat, [this, &seat] { endRace(seat); });
}

void RoomServer::useBullets(Seat& seat, int prop) {
  if (!race_ || seat.isBot) return;
  int64_t& left = inventory(seat)[idOf(race_->bullets)];
  left = std::max<int64_t>(0, left - std::llround(skin(seat).shots(prop).costMuti));
  if (!left) after(kLastShot, seat, [this, &seat] { endRace(seat); });
}

// Counts the fish for the player's tasks. A complete task gives points.
void RoomServer::countRaceTask(Seat& seat, int kind) {
  if (!race_ || seat.isBot) return;
  const Value replies = repliesFromFile(race_->tasks);
  for (const Value& task : replies.fields().front().value["taskInfo"]) {
    const int64_t done = task["alreadyKillCount"].toInt() + 1, goal = task["needKillCount"].toInt();
    if (task["fishKindId"] != kind || done > goal) continue;
    Value caught = fact(race_->caught);
    caught.set(task["taskId"].toText(), done);
    setFact(race_->caught, caught);
    if (done < goal) continue;
    Value award{{"taskType", 1}, {"taskId", task["taskId"]}};
    addItems(inventory(seat), {{race_->score, 50}}, award, "growId", "growValue");
    send(seat, race_->taskAward, award);
  }
}

void RoomServer::endRace(Seat& seat) {
  const bool runs = race_ && fact(race_->state).toInt() == RaceRules::Running;
  if (!runs || !seat.client || inventory(seat)[idOf(race_->bullets)]) return;
  setFact(race_->state, int(RaceRules::Over));
  constexpr int64_t kPoint = 100;  // in coins
  const int64_t points = inventory(seat)[idOf(race_->score)];
  Value award{{"seat", seat.number}};
  addItems(inventory(seat), {{"GOLD", kPoint * points}, {"DIAMOND", 5}}, award, "firstGrowIds",
           "firstValues");
  send(seat, race_->award, award);
}
