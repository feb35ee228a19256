// A quiet sea with a few fish and bubbles, behind the screens that come before the lobby.
#pragma once

#include "engine/scene/Node.h"

Ref<Node> makeSea();
