// Arranges the buttons at the edges of a room. Each has a side, a line, counted from the top, and
// an order in this line, counted from the edge inwards. Hidden buttons leave no gap.
//   room.part<HudEdges>()->placeAtEdge(part("corner"), {Side::Right, 3});
#pragma once

#include "module/hall2/script/component/Bars.h"
#include "module/kelpora/script/room/Room.h"

struct EdgePlace {
  Side side = Side::Left;
  int line = 1, order = 1;

  auto operator<=>(const EdgePlace&) const = default;
};

class HudEdges : public Node {
 public:
  explicit HudEdges(Room& room);

  // Adds a child of a side, see addHudLayout. Its centre is moved to the place.
  void placeAtEdge(Node& node, EdgePlace place);

 private:
  struct Entry {
    EdgePlace place;
    Weak<Node> node;
  };
  void arrange();

  std::vector<Entry> entries_;  // by their places
};
