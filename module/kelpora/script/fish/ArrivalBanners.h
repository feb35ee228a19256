// Who comes is announced over everything: a boss by a banner, a special fish by a strip, a tide by
// its wave.
#pragma once

#include <set>
#include <string>

#include "module/kelpora/script/room/Room.h"

class ArrivalBanners : public Node {
 public:
  explicit ArrivalBanners(Room& room);

  // A summoned one needs no banner. One that pays coins says how many.
  void announce(const FishKind& kind, bool summoned, bool paysCoins = true);
  void tide();

 private:
  void strip();
  void banner(const FishKind& kind, bool paysCoins);

  Room& room_;
  std::set<std::string> special_, named_;  // who comes, and whom the strip names already
};
