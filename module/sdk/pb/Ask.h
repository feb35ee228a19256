// Sends a request that the player waits for. The screen ignores taps until the reply arrives, 10 s
// have passed, or the connection is lost. An equal request isn't sent again meanwhile, also from
// another screen. If the server refuses, a toast says why: see Tips.h.
//   askServer(*this, "modify_nick", {{"nick", name}}, [this](const Value& reply) { … });
#pragma once

#include <functional>
#include <string_view>

#include "module/sdk/pb/Tips.h"

class Node;

using ReplyCallback = std::function<void(const Value& reply)>;

// Calls `done` if the server agreed, and `refused` if not, but neither after the owner was deleted.
// `alwaysOnSuccess` is called before `done`, even if the owner was deleted: use it to show what the
// player must not miss. `screenTips` replaces texts for refusals, by code.
void askServer(const Node& owner, std::string_view request, Value record = {},
               ReplyCallback done = {}, Tips screenTips = {}, ReplyCallback alwaysOnSuccess = {},
               ReplyCallback refused = {});

// Returns whether the server agreed to the request. If not, a toast says why.
bool checkReply(std::string_view request, const Value& reply, const Tips& screenTips = {});
