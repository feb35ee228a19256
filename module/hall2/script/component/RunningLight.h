// A light that runs over several things and stops on one: round and round first, then once more as
// far as that one, where it blinks.
#pragma once

#include <functional>
#include <vector>

#include "engine/scene/Node.h"

// The lights are shown and hidden; the stopped one stays hidden. A single one only blinks.
void runLight(Node& owner, const std::vector<Node*>& lights, size_t stop,
              std::function<void()> then, int laps = 8);
