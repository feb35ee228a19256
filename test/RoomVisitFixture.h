// Fixture with a player who can go from the lobby into rooms of the test servers.
#pragma once

#include "module/game/controller/RoomEntry.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/room/Room.h"
#include "test/HallFixture.h"

class RoomVisitFixture : public HallFixture {
 protected:
  void enterZone(int zone) {
    roomEntry().enter({Kelpora::kId, zone});
    const auto isSeated = [] {
      const Room* room = Room::current();
      return room && room->ownSeat() && room->ownSeat()->hasFullRecord;
    };
    ASSERT_TRUE(waitUntil(isSeated, 30)) << visibleTree();
  }
};
