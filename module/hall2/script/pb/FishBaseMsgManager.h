// What the fishing game asks outside its rooms, so that the lobby can ask it, too: cannons, wings,
// zones and their treasures, races. What has no handler here is news for the game in play.
#pragma once

#include "module/sdk/pb/BaseMsg.h"

class FishBaseMsgManager : public BaseMsg {
 public:
  FishBaseMsgManager();
};
