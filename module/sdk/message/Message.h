// What travels inside the client: a message of the server, a change of the connection, a notice.
#pragma once

#include <string>

#include "engine/core/Value.h"

struct Message {
  enum State { Connected = 2, ConnectFail = 3, Disconnected = 4 };

  int msgId = 0;     // as it came from the server
  std::string name;  // by which scenes know it: "exit_game"
  int state = 0;     // of the connection, when that has changed
  Value data;        // null when the body could not be read
};
