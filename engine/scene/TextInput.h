// Handles the keyboard for a text field while it has the focus (Director::takeTextFocus).
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Geometry.h"

enum class TextEdit { Erase, Delete, Left, Right, Up, Down, Home, End, All, Next, Previous };

struct TextInput {
  std::function<void(std::string_view text)> typed;
  // A text that an input method hasn't finished. The field displays it, but it isn't part of the
  // field's text yet.
  std::function<void(std::string_view text)> composed;
  std::function<void(TextEdit edit)> edited;
  std::function<std::string()> selected;  // for copying; never a password
  std::function<void()> returned;
  std::function<void()> lost;           // the focus has moved to another field, or to none
  std::function<Rect()> suggestionBox;  // where to display suggestions, in world coordinates
};
