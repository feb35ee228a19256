// Fish whose catch also kills others: the bomb and the electric eel.
#include "peer/room/RoomServer.h"

namespace {

constexpr size_t kMost = 7;  // in all

void takeOthers(RoomServer& room, RoomServer::Seat& seat, const RoomServer::Fish& first) {
  Value ids = Value::list({first.id});
  int64_t points = room.points(first);
  for (const auto& fish : room.removeVisibleFish(kMost - 1)) {
    ids.push(fish.id);
    points += room.points(fish);
  }
  room.gold(seat) += points * RoomServer::level(seat);
  room.broadcast("KVOR_FISH_CATCH_ACKC", {{"seat", seat.number},
                                          {"gold", room.gold(seat)},
                                          {"bulletLevel", RoomServer::level(seat)},
                                          {"fishId", ids}});
}

const bool catches =
    RoomServer::registerCatches({{"EFT_Bomb", takeOthers}, {"EFT_ElectricEel", takeOthers}});

}  // namespace
