// The lobby's message managers, one for each protocol module.
#pragma once

#include <vector>

#include "module/hall2/script/pb/ActiveMsgManager.h"
#include "module/hall2/script/pb/ChargeMsgManager.h"
#include "module/hall2/script/pb/ChatMsgManager.h"
#include "module/hall2/script/pb/EcaMsgManager.h"
#include "module/hall2/script/pb/FishBaseMsgManager.h"
#include "module/hall2/script/pb/GameMsgManager.h"
#include "module/hall2/script/pb/HallMsgManager.h"
#include "module/hall2/script/pb/LoginMsgManager.h"
#include "module/hall2/script/pb/MailMsgManager.h"
#include "module/hall2/script/pb/TaskMsgManager.h"

// Creates the lobby's message managers and holds them for as long as it lives. Managers such as
// HallMsgManager register their handlers while they are constructed and use shared objects like
// loginManager() and host() to do so, which must therefore be ready before this struct is built.
struct HallCmd {
  const std::vector<Ref<BaseMsg>> managers{
      make<LoginMsgManager>(),    make<MailMsgManager>(),    make<HallMsgManager>(),
      make<GameMsgManager>(),     make<ChargeMsgManager>(),  make<EcaMsgManager>(),
      make<GameBaseMsgManager>(), make<TaskMsgManager>(),    make<ActiveMsgManager>(),
      make<ChatMsgManager>(),     make<FishBaseMsgManager>()};
};
