// Simulated players. They sit down in a free seat, shoot for a while and leave.
#include <algorithm>
#include <iterator>

#include "module/kelpora/script/room/FieldView.h"
#include "peer/room/RoomServer.h"

void RoomServer::addBot() {
  const auto seat = std::ranges::find(seats, 0, &Seat::player);
  const Value& who = bots_[size_t(lastBot_) % bots_.size()];
  const double stays = randomBetween(60, 180);
  after(stays + randomBetween(5, 15), [this] { addBot(); });
  if (seat == seats.end()) return;

  const int64_t bot = 900000 + ++lastBot_;
  for (const Field& count : who["has"].fields())
    server_.inventories[bot][idOf(count.name)] = count.value.toInt();
  sit(*seat, bot, who["nick"]);
  seat->isBot = true;
  playBot(*seat);
  after(stays, *seat, [this, seat] { leave(*seat); });
}

void RoomServer::playBot(Seat& seat) {
  if (!fish.empty() && !seat.weapons.size()) {
    const auto& [id, aimed] =
        *std::next(fish.begin(), ptrdiff_t(randomBetween(0, double(fish.size()))));
    const double flight = 0.5, swum = double(time() - aimed.startTime) / 1000 + flight;
    const FishPath& path = paths_.getPath(aimed.path);
    const Vec2 from = Vec2{float(aimed.x), float(aimed.y)} / 100;
    const Vec2 at = path.at(swum).position + from - path.start();
    const bool isSeen = swum > flight && Rect{0, 0, 1280, 720}.contains(at);
    if (isSeen && shoot(seat, -FieldView().aim(seat.number, at)) && happens(0.3))
      after(flight, [this, &seat, id = id, bullet = lastBullet_] { hit(seat, id, bullet); });
    if (isSeen && type(aimed) == "EFT_Gold" && happens(0.3))
      handlers().at("fish_use_torpedo")(
          *this, seat, {{"torpedoTypeId", idOf("TORPEDO_GOLD_ID")}, {"goldFishId", id}});
  }
  if (happens(0.002))
    handlers().at("fish_super_weapons_use")(
        *this, seat, {{"superWeaponsType", idOf("Super_Weapons_C")}, {"angle", -80}});
  if (happens(0.01)) {
    const int64_t highest = std::min(maxCannonLevel(), seat.record["maxCannonLevel"].toInt());
    handlers().at("fish_switch_cannon_level")(
        *this, seat, {{"level", level(seat) == highest ? minCannonLevel() : highest}});
  }
  after(happens(0.05) ? randomBetween(2, 5) : randomBetween(0.25, 0.5), seat,
        [this, &seat] { playBot(seat); });
}
