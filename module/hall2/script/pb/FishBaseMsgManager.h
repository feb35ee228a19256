// Requests of the fishing game that are also needed outside of its rooms: cannons, wings, zones and
// their treasures, races. Messages without a handler here are only for the current game.
#pragma once

#include "module/sdk/pb/BaseMsg.h"

class FishBaseMsgManager : public BaseMsg {
 public:
  FishBaseMsgManager();
};
