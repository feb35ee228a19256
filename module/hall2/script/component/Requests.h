// What screens ask the server for beside ask().
#pragma once

#include "module/sdk/pb/Ask.h"

// What a screen shows: asked for now and again after each login and when a day begins, so that
// nothing stays empty after a lost line or sold out since yesterday. Asked with another record, it
// is that one from then on; so it also serves to refresh.
//   load(*this, "game_rank_seach", {{"rankType", type}}, [this](const Value& board) { … });
void load(const Node& owner, std::string_view request, Value record = {}, ReplyCallback show = {});

// What was won where a reply leaves it to a table, or tells it in a way of its own: counts and
// shows it.
void receive(const Value& items, std::function<void()> onClosed = {});

// What the player takes: says what the server refuses, and shows what was won, though the screen
// may have closed meanwhile. "done" belongs to the screen and changes its record.
//   claim(*this, "active_vitality_receive_award", {}, [this](const Value&) { … });
void claim(const Node& owner, std::string_view request, Value record = {}, ReplyCallback done = {},
           Tips tips = {});
