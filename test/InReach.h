// What a finger finds, on the whole screen. While that is the same, a press has led nowhere, and
// the next one needs no screen of its own.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/Director.h"
#include "engine/walk/Visible.h"

inline std::vector<std::string> inReach() {
  std::vector<std::string> names;
  for (const Node* thing : tappable(*director().getRunningScene()))
    names.push_back(thing->getName());
  return names;
}
