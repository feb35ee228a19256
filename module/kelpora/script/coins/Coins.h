// What a catch pays out for all to see: coins that burst from the fish and fly to the winner, items
// that follow. The purse shows them as they land; whatever ends the show gives them back at once.
#pragma once

#include "module/kelpora/script/room/Room.h"

class Coins : public Node {
 public:
  explicit Coins(Room& room);

  // As many coins as the fish was worth in points, with the sum beside them.
  void burst(Vec2 from, int seat, Hold win, int points, double delay = 0);
  // {growId, value} each. The seat counts them when they start.
  void items(Vec2 from, int seat, const Value& items, double delay = 1);
  // Anything else on its way to a seat: a ticket, a weapon, a card.
  void flyToSeat(Ref<Node> thing, Vec2 from, int seat, std::function<void()> landed = {});
};
