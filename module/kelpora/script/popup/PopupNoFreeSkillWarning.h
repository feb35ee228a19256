// Asks the player before a skill costs diamonds because he has no free uses left. If he has
// switched this question off, calls `confirmed` immediately.
#pragma once

#include <functional>

void askBeforeDiamonds(std::function<void()> confirmed);
