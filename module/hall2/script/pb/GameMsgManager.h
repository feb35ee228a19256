// Protocol modules 1 and 8: entering and leaving a game's room, and what the lobby has to know.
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
