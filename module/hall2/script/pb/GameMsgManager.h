// Protocol modules 1 and 8: into a game's room and out again, and what the lobby hears of it.
#pragma once

#include "module/sdk/pb/BaseMsg.h"

class GameMsgManager : public BaseMsg {
 public:
  GameMsgManager();
};

class GameBaseMsgManager : public BaseMsg {
 public:
  GameBaseMsgManager();
};
