// The coins and items that a bonus game reveals. The seat owns them from the start, but they are
// not displayed until pay() is called at the end of the game. Calling it more than once does no
// harm. If the room closes first, a list shows the player what he has won, see Winnings.
#pragma once

#include <functional>
#include <memory>

#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/wins/Winnings.h"

class BonusPrize : public std::enable_shared_from_this<BonusPrize> {
 public:
  // `multiplier` is the multiplier of the game. A higher one shows more coins and a grander plate.
  BonusPrize(const Catch& caught, int64_t coins, double multiplier, const Value& items);
  // `fishKind` is null if there was no fish, or if it isn't on the field any more.
  BonusPrize(Room& room, SeatRecord& winner, const FishKind* fishKind, int cannonLevel,
             int64_t coins, double multiplier, const Value& items);

  const int seatNumber;
  const bool isOwn;  // won by the local player
  // What pay() shows. The local player gets a list of `listedItems`; when he has closed it, the
  // items in `flyingItems` fly to his gun. For other players they fly immediately. If `itemTargetX`
  // isn't 0, they fly to the counter at this x at the upper edge instead. By default the local
  // player's items are all in `listedItems`, those of others in `flyingItems`.
  Value listedItems, flyingItems;
  float itemTargetX = 0;
  Vec2 startPosition = FieldView::kMiddle;
  // Called when the items fly, for other effects of the prize. The winner is null if he has no
  // seat, for example just after a reconnection.
  std::function<void(Room&, SeatRecord* winner)> onItemsFly;

  // Pays the prize: shows the coins at `startPosition`, the plate with the sum, and then the items.
  // After a reconnection the new totals are already displayed, so only the list is shown.
  void pay();

 private:
  void flyItems();

  const int64_t winnerId_;  // after a reconnection he can have another seat
  Winnings winnings_;
  const int cannonLevel_;
  const FishKind* fishKind_;
  const double multiplier_;
  bool isPaid_ = false;
};
