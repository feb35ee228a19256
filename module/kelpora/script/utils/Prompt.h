// Popups with a text and one or two buttons. Each is a row:
//   const bool isNoGoldPromptAdded = addPrompt("lackofgold", [](const Value&) {
//     return Prompt{"您的金币不足，是否立即购买？", [] { hall().open("showShop"); }};
//   });
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Value.h"

struct Prompt {
  std::string text;
  std::function<void()> onConfirm;  // called after the popup has closed, so it can open it again
  bool canRefuse = true;            // if false, there is only the button to confirm
  bool closesByMask = false;        // whether a tap beside the window closes it
};
// `makePrompt` gets the arguments of showPopup().
bool addPrompt(std::string_view key, std::function<Prompt(const Value& arguments)> makePrompt);
