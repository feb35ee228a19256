// A player in a seat of a room. A game derives from it and adds what it needs.
#pragma once

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <string>

struct PlayerInfo {
  int seatNumber = -1;  // -1 if he has none
  int64_t userId = 0;
  std::string nickName;
  int figureId = 0;  // the avatar

  static int getPlayerLevel(int64_t experience) {
    constexpr int64_t kMaxExperienceOfLevel[] = {
        900,       2200,      4000,      6500,     10000,    14000,    20000,    28000,
        38000,     50000,     70000,     100000,   140000,   190000,   250000,   320000,
        430000,    580000,    770000,    1000000,  1300000,  1650000,  2050000,  2500000,
        3000000,   3800000,   4900000,   6300000,  8000000,  10000000, 13000000, 16500000,
        20000000,  24000000,  30000000,  40000000, 55000000, 70000000, 85000000, 100000000,
        130000000, 180000000, 250000000, 350000000};
    return int(std::ranges::lower_bound(kMaxExperienceOfLevel, experience) -
               std::begin(kMaxExperienceOfLevel)) +
           1;
  }
};
