// A counter with rolling digits, as large as its panel:
//   rollDigits(part("Panel_num"), 11, pool);
#pragma once

#include <cstddef>
#include <cstdint>

class Node;

// If the count grows, the digits roll forward, otherwise back. A new count can interrupt the
// animation. If the count has more digits than the panel, all show 9.
void rollDigits(Node& panel, size_t digitCount, int64_t count);
