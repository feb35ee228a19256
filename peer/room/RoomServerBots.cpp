// Simulated players. They sit down in a free seat, shoot for a while and leave.
#include <algorithm>
#include <iterator>

#include "module/kelpora/script/room/FieldView.h"
#include "peer/room/RoomServer.h"

void RoomServer::addBot() {
  const auto seat = std::ranges::find(seats, 0, &Seat::player);
  // The list of bots is used in turn and starts again at its end: with 3 entries, number 4 takes
  // index 1.
  const Value& botData = bots_[size_t(lastBotNumber_) % bots_.size()];
  const double staySeconds = randomBetween(60, 180);
  // Plans the next bot before looking at the seat. If this came after the return below, one full
  // room would end the chain and no more bots would come.
  after(staySeconds + randomBetween(5, 15), [this] { addBot(); });
  if (seat == seats.end()) return;

  // The counter goes up for each bot that sits down, so every stay has its own id and inventory: a
  // counter of 4 gives 900005.
  const int64_t botId = 900000 + ++lastBotNumber_;
  for (const Field& item : botData["has"].fields())
    gameServer_.inventories[botId][idOf(item.name)] = item.value.toInt();
  sit(*seat, botId, botData["nick"]);
  seat->isBot = true;
  playBot(*seat);
  // The timer keeps an iterator into seats, so the seats must stay in place while it waits.
  after(staySeconds, *seat, [this, seat] { leave(*seat); });
}

// Plays one turn and then plans the next one itself, so a single call from addBot keeps the bot
// going.
void RoomServer::playBot(Seat& seat) {
  if (!fishById.empty() && !seat.activeWeapons.size()) {
    const auto& [fishId, target] =
        *std::next(fishById.begin(), ptrdiff_t(randomBetween(0, double(fishById.size()))));
    // Aims at where the fish will be when the bullet arrives. A fish that started 3.2 seconds ago
    // is looked up at 3.7 seconds.
    const double flightSeconds = 0.5,
                 swumSecondsAtHit =
                     double(millisSinceSeasonStart() - target.startTime) / 1000 + flightSeconds;
    const FishPath& path = paths_.getPath(target.pathId);
    const Vec2 fishStart = Vec2{float(target.x), float(target.y)} / 100;
    // Moves the path so that it begins at the fish's own start. With path start (100, 200), fish
    // start (150, 250) and path point (400, 300), the target is (450, 350).
    const Vec2 hitPosition =
        path.pointAt(swumSecondsAtHit).position + fishStart - path.startPosition();
    // The first condition leaves out fish that haven't started to swim yet.
    const bool isVisible =
        swumSecondsAtHit > flightSeconds && Rect{0, 0, 1280, 720}.contains(hitPosition);
    // The shot comes first in the condition, and lastBulletId_ is copied at once, as further shots
    // may change it before the hit is due.
    if (isVisible && shoot(seat, -FieldView().gunAngle(seat.number, hitPosition)) && happens(0.3))
      after(flightSeconds, [this, &seat, fishId = fishId, bulletId = lastBulletId_] {
        hit(seat, fishId, bulletId);
      });
    // Torpedoes, special weapons and level changes go through the same handlers as the requests of
    // players.
    if (isVisible && typeName(target) == "EFT_Gold" && happens(0.3))
      handlers().at("fish_use_torpedo")(
          *this, seat, {{"torpedoTypeId", idOf("TORPEDO_GOLD_ID")}, {"goldFishId", fishId}});
  }
  if (happens(0.002))
    handlers().at("fish_super_weapons_use")(
        *this, seat, {{"superWeaponsType", idOf("Super_Weapons_C")}, {"angle", -80}});
  if (happens(0.01)) {
    const int64_t highestLevel =
        std::min(maxCannonLevel(), seat.playerState["maxCannonLevel"].toInt());
    // At the highest level it drops to the lowest; from any other level it goes to the highest.
    handlers().at("fish_switch_cannon_level")(
        *this, seat,
        {{"level", cannonLevel(seat) == highestLevel ? minCannonLevel() : highestLevel}});
  }
  // One turn in twenty is followed by a longer pause, which makes about half a second between
  // turns on average.
  after(happens(0.05) ? randomBetween(2, 5) : randomBetween(0.25, 0.5), seat,
        [this, &seat] { playBot(seat); });
}
