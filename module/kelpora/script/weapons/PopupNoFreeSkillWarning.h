// Asks the player before a skill costs diamonds because he has no free uses left. If he has
// switched this question off, calls `onConfirm` immediately.
#pragma once

#include <functional>

void askBeforeDiamondPayment(std::function<void()> onConfirm);
