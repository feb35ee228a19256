// Fish whose catch also kills others: the bomb and the electric eel.
#include "peer/room/RoomServer.h"

namespace {

constexpr size_t kMost = 7;  // in all

void takeOthers(RoomServer& room, RoomServer::Seat& seat, const RoomServer::Fish& first) {
  std::vector<RoomServer::Fish> taken = room.removeVisibleFish(kMost - 1);
  taken.insert(taken.begin(), first);
  Value ids = Value::list();
  int64_t points = 0;
  for (const auto& fish : taken) {
    ids.push(fish.id);
    points += room.points(fish);
    room.gold(seat) += room.worth(fish, seat);
  }
  Value message = room.scoreInRace(seat, points);
  message.merge({{"seat", seat.number},
                 {"gold", room.gold(seat)},
                 {"bulletLevel", RoomServer::level(seat)},
                 {"fishId", ids}});
  room.broadcast("KVOR_FISH_CATCH_ACKC", message);
}

const bool catches =
    RoomServer::registerCatches({{"EFT_Bomb", takeOthers}, {"EFT_ElectricEel", takeOthers}});

}  // namespace
