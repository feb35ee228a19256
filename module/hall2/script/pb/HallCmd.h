// The lobby's message managers, one for each protocol module.
#pragma once

#include "module/hall2/script/pb/ActiveMsgManager.h"
#include "module/hall2/script/pb/ChargeMsgManager.h"
#include "module/hall2/script/pb/ChatMsgManager.h"
#include "module/hall2/script/pb/EcaMsgManager.h"
#include "module/hall2/script/pb/GameMsgManager.h"
#include "module/hall2/script/pb/HallMsgManager.h"
#include "module/hall2/script/pb/LoginMsgManager.h"
#include "module/hall2/script/pb/MailMsgManager.h"
#include "module/hall2/script/pb/TaskMsgManager.h"
#include "module/sdk/pb/Cmd.h"

struct HallCmd : Cmd {
  HallCmd() {
    add(make<LoginMsgManager>());
    add(make<MailMsgManager>());
    add(make<HallMsgManager>());
    add(make<GameMsgManager>());
    add(make<ChargeMsgManager>());
    add(make<EcaMsgManager>());
    add(make<GameBaseMsgManager>());
    add(make<TaskMsgManager>());
    add(make<ActiveMsgManager>());
    add(make<ChatMsgManager>());
  }
};
