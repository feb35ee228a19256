// The lobby's stores. Each keeps what the server said last and announces its changes.
#pragma once

#include "module/hall2/script/data/PlayerStore.h"

struct Data {
  PlayerStore game;

  void resetData() { game.resetData(); }  // back to the login screen
};

Data& data();
