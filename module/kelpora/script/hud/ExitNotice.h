// A notice that the player is about to leave the room. It is visible over all open windows.
#pragma once

#include <string>

#include "engine/core/Object.h"

class Node;

class ExitNotice {
 public:
  ExitNotice() = default;
  ExitNotice(const ExitNotice&) = delete;
  ~ExitNotice() { setText(""); }

  void setText(const std::string& text);  // "" hides the notice

 private:
  Weak<Node> notice_;
};
