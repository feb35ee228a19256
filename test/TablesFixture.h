// What the fishing game knows and counts, without a room to be seen.
#pragma once

#include "module/kelpora/script/data/Tables.h"
#include "test/StoreFixture.h"

class TablesFixture : public StoreFixture {
 protected:
  static void own(std::initializer_list<std::pair<int, int64_t>> things) {
    for (const auto& [growId, count] : things) data().player.setGrow(growId, count);
  }

  const Tables tables_;
};
