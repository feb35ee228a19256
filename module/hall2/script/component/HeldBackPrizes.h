// Prize draws. The won items are held back from the display until the animation ends or its screen
// closes: see Purse.h. Then the player sees a list of them. Only for the player's own draws, not
// for those of other players in a room.
//   askForDraw(*this, {"sea_task_lottery"}, [this](const Value& reply, const auto& prizes) {
//     runLight(*this, {.lights = lights_, .wonPrizeIds = {…}, .heldBackPrizes = prizes});
//   });
#pragma once

#include <functional>
#include <memory>

#include "module/public/script/utils/Items.h"

class Node;

// Keep it during the animation: when the last copy is deleted, the prizes are displayed. So while a
// screen has one, its animation is running.
using HeldBackPrizes = std::shared_ptr<void>;

// Returns whether an animation is running, and if so, tells the player that he taps too fast.
// Nothing else can be drawn or chosen until it ends.
bool warnIfAnimating(const HeldBackPrizes& prizes);

struct PrizeDraw {
  const char* request;
  Value requestFields = Value::record();
  Value price = {};  // the displayed price, in items; not used if the reply lists what was paid
  std::function<Value(const Value& reply)> getWonItems = wonItems;
  // If more items change than `getWonItems` returns.
  std::function<Value(const Value& reply)> getChangedItems = {};
  std::function<void(const Value& reply)> showPrizes = {};  // instead of a list
  std::function<void()> onRefused = {};
};
// If the screen closes before the reply arrives, `playDrawAnimation` isn't called, and the player
// sees the prizes immediately.
void askForDraw(Node& screen, const PrizeDraw& draw,
                std::function<void(const Value& reply, const HeldBackPrizes& heldBackPrizes)>
                    playDrawAnimation);
