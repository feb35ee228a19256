// A message inside the client: a decoded message from the server, or an event for the open game.
#pragma once

#include <string>

#include "engine/core/Value.h"

struct Message {
  int msgId = 0;     // the id of the server's message
  std::string name;  // the name for handlers, such as "exit_game"
  Value data;        // null if the message couldn't be decoded
};
