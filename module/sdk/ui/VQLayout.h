// How a VQViewGroup arranges its views: in a column, in a row, or each relative to the group or to
// another view that comes before it.
#pragma once

#include <string>

enum class VQLayout { None, LinearVertical, LinearHorizontal, Relative };

// The position on one axis. Start, Center and End are inside of the reference area. Before is
// outside of it, to the left or below; After is to the right or above.
enum class VQEdge { Start, Center, End, Before, After };

struct VQLayoutParams {
  VQEdge x = VQEdge::Start, y = VQEdge::End;  // the upper left corner
  std::string relativeToName;                 // the name of a view; "" for the group
  float marginLeft = 0, marginRight = 0, marginTop = 0, marginBottom = 0;
};
