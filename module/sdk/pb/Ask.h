// A request that the player waits for: nothing else can be tapped until its reply, for ten seconds
// at most. What the server refuses is said in a toast, in its own words or in ours by the reply's
// code.
//   ask(*this, "active_tiddler_award", {}, [this](const Value& reply) { … },
//       {{1, "活动已经结束！"}, {2, "当前没有可领取的奖励!"}});
#pragma once

#include <functional>
#include <map>
#include <string_view>

#include "engine/core/Value.h"

class Node;

using Tips = std::map<int, const char*>;  // codes without a tip say nothing

// "done" hears of success only, and ends with its owner.
void ask(const Node& owner, std::string_view request, Value record,
         std::function<void(const Value& reply)> done, Tips tips = {});

// Whether the server agreed; says why not.
bool isAgreed(const Value& reply, const Tips& tips = {});
