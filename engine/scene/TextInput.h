// What a text field does with the keyboard while it has the focus (Director::takeTextFocus).
#pragma once

#include <functional>
#include <string_view>

struct TextInput {
  std::function<void(std::string_view text)> typed;
  std::function<void()> erased, returned;
  std::function<void()> lost;  // the focus, to another field or to nobody
};
