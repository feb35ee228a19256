// Fish whose catch also kills others: the bomb and the electric eel.
#include "peer/room/RoomServer.h"

namespace {

constexpr size_t kMaxCaughtFish = 7;  // in all

void catchWithOtherFish(RoomServer& room, RoomServer::Seat& seat,
                        const RoomServer::Fish& blastFish) {
  // One less than the maximum leaves room for the blast fish itself: 6 others and this one make 7.
  std::vector<RoomServer::Fish> caughtFish = room.removeVisibleCommonFish(kMaxCaughtFish - 1);
  // Runs before the blast fish joins the list, so only the other fish are counted here.
  for (const auto& fish : caughtFish) room.countCatch(seat, fish);
  caughtFish.insert(caughtFish.begin(), blastFish);
  Value ids = Value::list();
  int64_t points = 0;
  // The blast fish is now first, and pays like the others. Race points add up base values, while
  // the gold uses the value for this seat.
  for (const auto& fish : caughtFish) {
    ids.push(fish.id);
    points += room.baseValue(fish);
    room.gold(seat) += room.fishValue(fish, seat);
  }
  Value message = room.giveRacePoints(seat, points);
  message.merge({{"seat", seat.number},
                 {"gold", room.gold(seat)},
                 {"bulletLevel", RoomServer::cannonLevel(seat)},
                 {"fishId", ids}});
  room.broadcast("KVOR_FISH_CATCH_ACKC", message);
}

const bool areCatchesRegistered = RoomServer::registerCatchHandlers(
    {{"EFT_Bomb", catchWithOtherFish}, {"EFT_ElectricEel", catchWithOtherFish}});

}  // namespace
