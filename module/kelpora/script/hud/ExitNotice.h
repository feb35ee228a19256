// Says that the room is about to be left, over whatever the player has opened meanwhile.
#pragma once

#include <string>

#include "engine/core/Object.h"

class Node;

class ExitNotice {
 public:
  ExitNotice() = default;
  ExitNotice(const ExitNotice&) = delete;
  ~ExitNotice() { say(""); }

  void say(const std::string& text);  // "": he may stay

 private:
  Weak<Node> shown_;
};
