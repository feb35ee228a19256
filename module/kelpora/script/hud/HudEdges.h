// The edges of a room arrange themselves: what stands there says on which side, in which line from
// the top, and where in that line from the edge inwards. What is hidden leaves no gap.
//   room.part<HudEdges>()->add(part("corner"), {Corner::Right, 3});
#pragma once

#include "module/hall2/script/component/Bars.h"
#include "module/kelpora/script/room/Room.h"

struct EdgePlace {
  Corner side = Corner::Left;
  int line = 1, order = 1;

  auto operator<=>(const EdgePlace&) const = default;
};

class HudEdges : public Node {
 public:
  explicit HudEdges(Room& room);

  // A child of a side, see addHudSide: its middle is moved there.
  void add(Node& thing, EdgePlace place);

 private:
  struct Standing {
    EdgePlace place;
    Weak<Node> node;
  };
  void arrange();

  std::vector<Standing> things_;  // by their places
};
