// The lobby's message managers, one for each protocol module.
#pragma once

#include "module/hall2/script/pb/GameMsgManager.h"
#include "module/hall2/script/pb/LoginMsgManager.h"
#include "module/public/script/pb/Cmd.h"

struct HallCmd : Cmd {
  HallCmd() {
    add(make<LoginMsgManager>());
    add(make<GameMsgManager>());
    add(make<GameBaseMsgManager>());
  }
};
