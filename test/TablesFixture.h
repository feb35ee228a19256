// Fixture with the tables of the fishing game and the lobby's data stores, but without a room.
#pragma once

#include "module/kelpora/script/data/Tables.h"
#include "test/StoreFixture.h"

class TablesFixture : public StoreFixture {
 protected:
  static void setItemCounts(std::initializer_list<std::pair<int, int64_t>> counts) {
    for (const auto& [growId, count] : counts) data().player.setGrow(growId, count);
  }

  const Tables tables_;
};
