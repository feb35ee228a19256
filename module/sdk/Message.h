// A message inside the client: a decoded message from the server, a change of the connection, or an
// event for the open game.
#pragma once

#include <string>

#include "engine/core/Value.h"

struct Message {
  enum State { Connected = 2, ConnectFail = 3, Disconnected = 4 };

  int msgId = 0;            // the id of the server's message
  std::string name;         // the name for handlers, such as "exit_game"
  int connectionState = 0;  // the new state of the connection; 0 if it hasn't changed
  Value data;               // null if the message couldn't be decoded
};
