// Every request to the game server, by name:
//   cmd("gift_bag_use", {{"giftId", id}, {"count", n}}, this, [this](const Value& reply) { … });
// The callback belongs to its owner and is dropped with it. A game's own requests go out the same
// way for as long as its protocol module lives.
#pragma once

#include "module/sdk/pb/BaseMsg.h"

void cmd(std::string_view request, Value record = Value::record(), const Object* owner = nullptr,
         BaseMsg::Reply reply = {}, BaseMsg::Sent sent = BaseMsg::Freely);
