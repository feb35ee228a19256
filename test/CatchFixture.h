// Fixture for catches and wins in a room without a server. serverGold() is the gold that the server
// has counted for a seat. While an animation hides a win, displayedGold() is lower. When all
// animations have ended, the two have to be equal.
#pragma once

#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"
#include "test/RoomFixture.h"

class CatchFixture : public RoomFixture {
 protected:
  static constexpr int kCannonLevel = 10;

  CatchFixture() { frameSeconds = 1 / 20.; }

  // Adds fish of these kinds, which are swimming already. Their ids are 1, 2, 3 …
  void addSwimmingFish(std::initializer_list<int> kindIds) {
    Value lists = Value::record();
    int id = 0;
    for (const int kindId : kindIds) {
      const int type = tables().fish.getRecordById(kindId)->type;
      for (const auto& [field, value] :
           std::initializer_list<std::pair<const char*, int64_t>>{{"fishId", ++id},
                                                                  {"kindId", kindId},
                                                                  {"type", type},
                                                                  {"aiId", id},
                                                                  {"x", 0},
                                                                  {"y", 30'000},
                                                                  {"activedTime", 95'000}})
        lists.at(field).push(value);
    }
    sendToRooms("kvor_create_type_fish", lists);
    runFor(0.1);
  }
  // Adds a win to the server's total for the seat, and sends the message with this total.
  void sendWin(int64_t win, const char* winMessage, Value record, int seat = 0) {
    serverGoldBySeat_[size_t(seat)] += win;
    record.merge(
        {{"seat", seat}, {"gold", serverGoldBySeat_[size_t(seat)]}, {"bulletLevel", kCannonLevel}});
    sendToRooms(winMessage, record);
  }
  int64_t displayedGold(Room& room, int seat = 0) { return room.seat(seat)->purse().shownAmount(); }
  int64_t serverGold(int seat = 0) { return serverGoldBySeat_[size_t(seat)]; }

  std::array<int64_t, 4> serverGoldBySeat_{kStartGold, kStartGold, kStartGold, kStartGold};
};
