// Popups that ask one thing and wait for a tap: a row each.
//   const bool gold = addPrompt("lackofgold", [](const Value&) {
//     return Prompt{"您的金币不足，是否立即购买？", [] { hall().open("showShop"); }};
//   });
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Value.h"

struct Prompt {
  std::string text;
  std::function<void()> confirm;  // the popup has closed by then, so it may open its own key again
  bool canRefuse = true;
  bool closesByMask = false;
};
// "say" hears what the opener gave.
bool addPrompt(std::string_view key, std::function<Prompt(const Value& param)> say);
