// What travels inside the client: a message of the server, a change of the connection, a notice,
// the app's way to the background and back. Handlers tell them apart by type, then by msgId or
// name.
#pragma once

#include <string>

#include "engine/core/Value.h"

struct Message {
  enum Type {
    TYPE_NET_STATE = 1,  // the connection, or a notice with a name
    TYPE_NET_MSG = 2,
    TYPE_ENTER_BACKGROUND = 13,
    TYPE_ENTER_FORGROUND = 14,
  };
  enum State { Connected = 2, ConnectFail = 3, Disconnected = 4 };

  int type = 0;
  int msgId = 0;     // of a server's message
  std::string name;  // "exit_game", or that of a notice
  int state = 0;     // of the connection
  Value data;        // null when the body could not be read
};
