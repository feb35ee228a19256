// A counter whose digits roll, as large as the panel that holds it:
//   rollDigits(part("Panel_num"), 11, pool);
#pragma once

#include <cstddef>
#include <cstdint>

class Node;

// More rolls the digits forward, less rolls them back. A new count takes over from one that still
// rolls. What needs more digits shows nines.
void rollDigits(Node& panel, size_t digits, int64_t count);
