// The coins and items that a bonus game reveals. The seat owns them from the start, but they are
// not displayed until settle() is called at the end of the game. Calling it more than once does no
// harm. If the room closes first, a list shows the player what he has won, see Winnings.
#pragma once

#include <functional>
#include <memory>

#include "module/kelpora/script/animations/Winnings.h"
#include "module/kelpora/script/catches/Catch.h"

class BonusPrize : public std::enable_shared_from_this<BonusPrize> {
 public:
  // `times` is the multiplier of the game. A higher one shows more coins and a grander plate.
  BonusPrize(const Catch& caught, int64_t coins, double times, const Value& items);
  // `kind` is null if there was no fish, or if it isn't on the field any more.
  BonusPrize(Room& room, SeatRecord& winner, const FishKind* kind, int level, int64_t coins,
             double times, const Value& items);

  const int seat;
  const bool isOwn;
  // What settle() shows. The local player gets a list of `listedItems`; when he has closed it, the
  // items in `flyingItems` fly to his gun. For other players they fly immediately. If `counterX`
  // isn't 0, they fly to the counter at this x at the upper edge instead. By default the local
  // player's items are all in `listedItems`, those of others in `flyingItems`.
  Value listedItems, flyingItems;
  float counterX = 0;
  Vec2 from = FieldView::kMiddle;
  // Called when the items fly, for other effects of the prize.
  std::function<void(Room&)> itemsShown;

  // Pays the prize: shows the coins at `from`, the plate with the sum, and then the items. After a
  // reconnection the new totals are already displayed, so only the list is shown.
  void settle();

 private:
  void showItems();

  Winnings winnings_;
  const int level_;
  const FishKind* kind_;
  const double times_;
  bool isSettled_ = false;
};
