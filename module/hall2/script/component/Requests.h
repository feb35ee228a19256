// Requests that load data or claim rewards. For other requests see Ask.h.
#pragma once

#include "module/sdk/pb/Ask.h"

// Loads the data that a screen shows. The request is repeated after each login and when a day
// begins, so that the screen isn't empty after a lost connection, or out of date. To reload, call
// it again. The new `requestFields` replace the previous ones.
//   loadFromServer(*this, "game_rank_seach", {{"rankType", type}}, [this](const Value& board) { …
//   });
void loadFromServer(const Node& owner, std::string_view request, Value requestFields = {},
                    ReplyCallback showReply = {});

// Adds won items to the player's items and shows them. Only for prizes that claim() doesn't find in
// the reply, for example because they are listed in a table.
void addAndShowItems(const Value& items, std::function<void()> onClosed = {});

// Claims a reward. If the server refuses, a toast says why. Otherwise the player sees what was won,
// even if the screen has closed. `done` is called only if the screen is still open: it updates
// the screen.
//   claim(*this, "active_vitality_receive_award", {}, [this](const Value&) { … });
void claim(const Node& owner, std::string_view request, Value requestFields = {},
           ReplyCallback done = {}, Tips refusalTexts = {});
