// What a draw has won, for as long as it is shown: held back until the show is over or its screen
// has closed, and told then. Only the own player draws: there are no seats here.
//   askForDraw(*this, {"sea_task_lottery"}, [this](const Value& reply, const HeldPrizes& won) {
//     runLight(*this, {.lights = lights_, .won = {…}, .prizes = won});
//   });
#pragma once

#include <functional>
#include <memory>

#include "module/public/script/utils/Items.h"

class Node;

// The show keeps it; the last to let go of it tells. So a screen that has one shows something.
using HeldPrizes = std::shared_ptr<void>;

// During a show nothing else can be drawn or chosen: the player reads that he is too fast.
bool isTooFast(const HeldPrizes& shown);

// In a frame of its own, as a screen may be closing just now, and only to who is still logged in.
void runWhenLoggedIn(std::function<void()> tell, double seconds = 0);

struct Draw {
  const char* request;
  Value record = Value::record();
  Value price = {};  // items, as the player saw it; a reply that lists what was paid knows better
  std::function<Value(const Value& reply)> items = wonItems;
  std::function<Value(const Value& reply)> changes = {};  // where it lists more than those
  std::function<void(const Value& reply)> tell = {};      // in place of a list of the items
  std::function<void()> refused = {};
};
// A screen that has closed before the reply shows nothing, and the player is told at once.
void askForDraw(Node& screen, const Draw& draw,
                std::function<void(const Value& reply, const HeldPrizes& won)> show);
