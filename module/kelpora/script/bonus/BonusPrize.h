// What a special catch has won beside its fish: coins and items that a play reveals. They are the
// seat's from the first moment, but held back, each amount for itself. Whoever shows them settles
// them when the show is over; how often, and what closed it, does not matter. Of what is not
// settled when its room closes a list tells the player, as of all Winnings.
#pragma once

#include <functional>
#include <memory>

#include "module/kelpora/script/animations/Winnings.h"
#include "module/kelpora/script/catches/Catch.h"

class BonusPrize : public std::enable_shared_from_this<BonusPrize> {
 public:
  // `times` is what the play has multiplied: the more, the more coins burst, the grander the plate.
  BonusPrize(const Catch& caught, int64_t coins, double times, const Value& items);
  // The fish is null when it had gone, or when there was none.
  BonusPrize(Room& room, SeatRecord& winner, const FishKind* kind, int level, int64_t coins,
             double times, const Value& items);

  const int seat;
  const bool isOwn;
  // The own player sees a list; once he has closed it, or at once for another seat, things fly to
  // the gun, or to a counter at the upper edge. To begin with all is listed for the own seat, and
  // flies for another.
  Value listed, flying;
  float counter = 0;
  Vec2 from = FieldView::kMiddle;
  std::function<void(Room&)> then;  // whatever else it has brought

  // Coins burst in the middle, the plate comes, then the rewards. After a lost line the new totals
  // are on show already, and only the list is still news.
  void settle();

 private:
  void fly();

  Winnings won_;
  const int level_;
  const FishKind* kind_;
  const double times_;
  bool isSettled_ = false;
};
