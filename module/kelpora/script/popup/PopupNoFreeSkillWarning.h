// Before a skill is paid with diamonds, because none is left, the player is asked; unless he has
// said that he need not be.
#pragma once

#include <functional>

void askBeforeDiamonds(std::function<void()> use);
