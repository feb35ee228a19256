// What a draw has won, for as long as it is shown: held back until the show is over or its screen
// has closed, and told then.
//   askForDraw(*this, {"sea_task_lottery"}, [this](const Value& reply, const Winnings& won) {
//     runLight(*this, {.lights = lights_, .won = {…}, .winnings = won});
//   });
#pragma once

#include <functional>
#include <memory>

#include "module/public/script/utils/Items.h"

class Node;

using Winnings = std::shared_ptr<void>;  // the show keeps it; the last to let go of it tells

struct Draw {
  const char* request;
  Value record = Value::record();
  std::function<Value(const Value& reply)> items = wonItems;
  std::function<void(const Value& reply)> tell = {};  // in place of the list of rewards
};
// A screen that has closed before the reply shows nothing, and the player is told at once.
void askForDraw(Node& screen, const Draw& draw,
                std::function<void(const Value& reply, const Winnings& won)> show);
