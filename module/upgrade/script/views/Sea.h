// A quiet sea with a few fish and bubbles, behind the screens outside of the game.
#pragma once

#include <string>

#include "engine/scene/Node.h"

Ref<Node> makeSea(const std::string& layout = "upgrade/res/main/Sea.csb");
