// A request that the player waits for: nothing else can be tapped until its reply, for ten seconds
// at most, or until the line is lost, and it doesn't go out a second time, whichever screen asks.
// What the server refuses is said in a toast: see Tips.h.
//   ask(*this, "modify_nick", {{"nick", name}}, [this](const Value& reply) { … });
#pragma once

#include <functional>
#include <string_view>

#include "module/sdk/pb/Tips.h"

class Node;

using Heard = std::function<void(const Value& reply)>;

// "done" hears of success only, and ends with its owner, as "refused" does. What must be seen even
// when the owner has closed meanwhile is for "always", which hears it first. The tips are for a
// screen that says something else than the table.
void ask(const Node& owner, std::string_view request, Value record = {}, Heard done = {},
         Tips tips = {}, Heard always = {}, Heard refused = {});

// Whether the server agreed to that request; tells the player why not.
bool isAgreed(std::string_view request, const Value& reply, const Tips& tips = {});
