// Handles the keyboard for a text field while it has the focus (Director::giveTextFocus).
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Geometry.h"

enum class TextEdit {
  Backspace,
  Delete,
  Left,
  Right,
  Up,
  Down,
  Home,
  End,
  SelectAll,
  NextField,
  PreviousField
};

struct TextInput {
  std::function<void(std::string_view text)> typed;
  // A text that an input method hasn't finished. The field displays it, but it isn't part of the
  // field's text yet.
  std::function<void(std::string_view text)> unfinishedTextChanged;
  std::function<void(TextEdit edit)> editRequested;
  std::function<std::string()> getSelectedText;  // for copying; never a password
  std::function<void()> enterPressed;
  std::function<void()> focusLost;    // the focus has moved to another field, or to none
  std::function<Rect()> getCaretBox;  // where to display suggestions, in world coordinates
};
