// What a text field does with the keyboard while it has the focus (Director::takeTextFocus).
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Geometry.h"

enum class TextEdit { Erase, Delete, Left, Right, Up, Down, Home, End, All, Next, Previous };

struct TextInput {
  std::function<void(std::string_view text)> typed;
  // By an input method that has not made up its mind: shown in the field, and no part of its text.
  std::function<void(std::string_view text)> composed;
  std::function<void(TextEdit edit)> edited;
  std::function<std::string()> selected;  // what may be copied; never a password
  std::function<void()> returned;
  std::function<void()> lost;   // the focus, to another field or to nobody
  std::function<Rect()> place;  // of what is composed, in the world; the candidates hang there
};
