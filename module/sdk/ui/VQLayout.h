// Where a group puts its views: one below the other, side by side, or each at an edge of the group
// or of a view that was placed before it.
#pragma once

#include <string>

enum class VQLayout { None, LinearVertical, LinearHorizontal, Relative };

// Along one axis. Before and After lie outside of what the view is placed at: left of it or below,
// right of it or above.
enum class VQEdge { Start, Center, End, Before, After };

struct VQLayoutParams {
  VQEdge x = VQEdge::Start, y = VQEdge::End;  // the upper left corner
  std::string relativeToName;                 // "" is the group
  float marginLeft = 0, marginRight = 0, marginTop = 0, marginBottom = 0;
};
