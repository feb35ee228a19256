// An animated background with a few fish and bubbles, for the start-up, the login and the lobby.
#pragma once

#include <string>

#include "engine/node/Node.h"

Ref<Node> makeSea(const std::string& layout = "upgrade/res/main/Sea.csb");
