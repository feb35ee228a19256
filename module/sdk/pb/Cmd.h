// Sends a request to the game server, by name:
//   cmd("gift_bag_use", {{"giftId", id}, {"count", n}}, this, [this](const Value& reply) { … });
// The callback isn't called after its owner was deleted. The requests of a game are available while
// the game is open. If the player waits for the reply, use askServer() instead, see Ask.h.
#pragma once

#include "module/sdk/pb/BaseMsg.h"

// Defined in module/Services.cpp, since it first creates the lobby's message managers.
void cmd(std::string_view request, Value record = Value::record(), const Object* owner = nullptr,
         BaseMsg::ReplyCallback done = {}, BaseMsg::SendMode sendMode = BaseMsg::AllowRepeats);
