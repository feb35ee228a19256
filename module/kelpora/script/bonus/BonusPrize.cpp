/*
 * Splits a win into coins, listed items and flying items, and shows them in that order. pay()
 * bursts the coins and shows the plate, then opens the list for the local player; flyItems()
 * follows when the list is closed, or directly if there is none. Both look up the current room
 * anew, because it can have closed since the catch.
 */
#include "module/kelpora/script/bonus/BonusPrize.h"

#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/kelpora/script/wins/Plates.h"

namespace {

// One list with the coins first. Gold in `items` is left out: it is the same as `coins`.
Value coinsAndItems(int64_t coins, const Value& items) {
  Value list = Value::list();
  // For example, 500 coins with the items gold 500 and two of another kind give a list of gold 500
  // and those two.
  if (coins > 0) list.push({{"growId", Grow::GOLD}, {"value", coins}});
  for (const Value& item : items)
    if (item["growId"] != Grow::GOLD && item["value"].toInt() > 0) list.push(item);
  return list;
}

}  // namespace

BonusPrize::BonusPrize(const Catch& caught, int64_t coins, double multiplier, const Value& items)
    : BonusPrize(caught.room, caught.seat,
                 caught.fishList.empty() ? nullptr : &caught.firstFishKind(), caught.cannonLevel,
                 coins, multiplier, items) {}

// The order of the members matters: isOwn is declared before the two lists that depend on it.
// winnings_ gets everything, whoever has won.
BonusPrize::BonusPrize(Room& room, SeatRecord& winner, const FishKind* fishKind, int cannonLevel,
                       int64_t coins, double multiplier, const Value& items)
    : seatNumber(winner.seatNumber),
      isOwn(winner.isSelf),
      listedItems(isOwn ? coinsAndItems(coins, items) : Value::list()),
      flyingItems(isOwn ? Value::list() : coinsAndItems(0, items)),
      winnerId_(winner.userId),
      winnings_(room, winner, coinsAndItems(coins, items)),
      cannonLevel_(cannonLevel),
      fishKind_(fishKind),
      multiplier_(multiplier) {}

void BonusPrize::pay() {
  if (std::exchange(isPaid_, true)) return;
  Room* room = Room::current();
  HeldBackWin heldBackCoins = winnings_.takeHeldBackCoins();
  // Read before the burst, which takes the coins over by move; the plate needs the sum afterwards.
  const int64_t coins = heldBackCoins.amount();
  if (room && room->seat(seatNumber) && heldBackCoins.isPurseAlive() && coins > 0) {
    room->part<Coins>()->burst(startPosition, seatNumber, std::move(heldBackCoins),
                               int(multiplier_));
    // The last value is at least 1: a multiplier of 20 gives 5, and 2 gives 1.
    if (fishKind_)
      showWinPlate(*room, {seatNumber, *fishKind_, coins, cannonLevel_, multiplier_,
                           std::max(1., multiplier_ / 4)});
  }
  heldBackCoins.releaseAll();
  // Without a room the list has to show everything.
  const Value& rewards = room ? listedItems : winnings_.items;
  if (!isOwn || rewards.empty()) return flyItems();
  winnings_.showNewCounts();
  // The callback holds a shared pointer to the prize, so the prize must be owned by a shared_ptr
  // and lives until the list is closed.
  hall().show_RewardList(rewards, room, [self = shared_from_this()] { self->flyItems(); });
}

void BonusPrize::flyItems() {
  Room* room = Room::current();
  winnings_.showNewCounts();
  if (!room) return;
  // Searched by user, not by seatNumber, so the items fly to the seat that he has now.
  SeatRecord* winner = room->roomData.getPlayerInfoByUserId(winnerId_);
  if (winner)
    room->part<Coins>()->showOwnedItems(startPosition, winner->seatNumber, flyingItems,
                                        itemTargetX);
  if (const auto callback = std::exchange(onItemsFly, nullptr)) callback(*room, winner);
}
