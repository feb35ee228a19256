// Fish whose catch also kills others: the bomb and the electric eel.
#include "peer/room/RoomServer.h"

namespace {

constexpr size_t kMaxFish = 7;  // in all

void catchOthers(RoomServer& room, RoomServer::Seat& seat, const RoomServer::Fish& caught) {
  std::vector<RoomServer::Fish> taken = room.removeVisibleFish(kMaxFish - 1);
  taken.insert(taken.begin(), caught);
  Value ids = Value::list();
  int64_t points = 0;
  for (const auto& fish : taken) {
    ids.push(fish.id);
    points += room.points(fish);
    room.gold(seat) += room.fishValue(fish, seat);
  }
  Value message = room.scoreInRace(seat, points);
  message.merge({{"seat", seat.number},
                 {"gold", room.gold(seat)},
                 {"bulletLevel", RoomServer::level(seat)},
                 {"fishId", ids}});
  room.broadcast("KVOR_FISH_CATCH_ACKC", message);
}

const bool catches =
    RoomServer::registerCatches({{"EFT_Bomb", catchOthers}, {"EFT_ElectricEel", catchOthers}});

}  // namespace
