// Who sits in a seat of a room. A game derives from it and adds what he plays with.
#pragma once

#include <cstdint>
#include <string>

struct PlayerInfo {
  int seat = -1;  // none
  int64_t userId = 0;
  std::string nickName;
  int figureId = 0;  // of the head
};
