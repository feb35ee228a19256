// Simulated players. They sit down in a free seat, shoot for a while and leave.
#include <algorithm>
#include <iterator>

#include "module/kelpora/script/room/FieldView.h"
#include "peer/room/RoomServer.h"

void RoomServer::addBot() {
  const auto seat = std::ranges::find(seats, 0, &Seat::player);
  const Value& botData = bots_[size_t(lastBot_) % bots_.size()];
  const double staySeconds = randomBetween(60, 180);
  after(staySeconds + randomBetween(5, 15), [this] { addBot(); });
  if (seat == seats.end()) return;

  const int64_t botId = 900000 + ++lastBot_;
  for (const Field& item : botData["has"].fields())
    server_.inventories[botId][idOf(item.name)] = item.value.toInt();
  sit(*seat, botId, botData["nick"]);
  seat->isBot = true;
  playBot(*seat);
  after(staySeconds, *seat, [this, seat] { leave(*seat); });
}

void RoomServer::playBot(Seat& seat) {
  if (!fish.empty() && !seat.weapons.size()) {
    const auto& [id, target] =
        *std::next(fish.begin(), ptrdiff_t(randomBetween(0, double(fish.size()))));
    const double flightSeconds = 0.5,
                 swumSeconds = double(time() - target.startTime) / 1000 + flightSeconds;
    const FishPath& path = paths_.getPath(target.path);
    const Vec2 start = Vec2{float(target.x), float(target.y)} / 100;
    const Vec2 position = path.at(swumSeconds).position + start - path.start();
    const bool isVisible = swumSeconds > flightSeconds && Rect{0, 0, 1280, 720}.contains(position);
    if (isVisible && shoot(seat, -FieldView().gunAngle(seat.number, position)) && happens(0.3))
      after(flightSeconds, [this, &seat, id = id, bullet = lastBullet_] { hit(seat, id, bullet); });
    if (isVisible && type(target) == "EFT_Gold" && happens(0.3))
      handlers().at("fish_use_torpedo")(
          *this, seat, {{"torpedoTypeId", idOf("TORPEDO_GOLD_ID")}, {"goldFishId", id}});
  }
  if (happens(0.002))
    handlers().at("fish_super_weapons_use")(
        *this, seat, {{"superWeaponsType", idOf("Super_Weapons_C")}, {"angle", -80}});
  if (happens(0.01)) {
    const int64_t highestLevel = std::min(maxCannonLevel(), seat.record["maxCannonLevel"].toInt());
    handlers().at("fish_switch_cannon_level")(
        *this, seat, {{"level", level(seat) == highestLevel ? minCannonLevel() : highestLevel}});
  }
  after(happens(0.05) ? randomBetween(2, 5) : randomBetween(0.25, 0.5), seat,
        [this, &seat] { playBot(seat); });
}
