// Announces fish in the middle of the room: a banner for a boss, a strip of text for special fish,
// a wave for a tide.
#pragma once

#include <set>
#include <string>

#include "module/kelpora/script/room/Room.h"

class ArrivalBanners : public Node {
 public:
  explicit ArrivalBanners(Room& room);

  // A summoned boss gets no banner. The banner shows the multiplier only if the fish pays coins.
  void announce(const FishKind& kind, bool isSummoned, bool paysCoins = true);
  void showTide();

 private:
  void showStripIfPossible();
  void showBanner(const FishKind& kind, bool paysCoins);

  Room& room_;
  std::set<std::string> nextFishNames_, shownFishNames_;  // on the strips
  Weak<Node> strip_;
};
