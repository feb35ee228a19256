#include "module/kelpora/script/bonus/BonusPrize.h"

#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/kelpora/script/catches/Plates.h"

namespace {

// One list with the coins first. Gold in `items` is left out: it is the same as `coins`.
Value allItems(int64_t coins, const Value& items) {
  Value list = Value::list();
  if (coins > 0) list.push({{"growId", Grow::GOLD}, {"value", coins}});
  for (const Value& item : items)
    if (item["growId"] != Grow::GOLD && item["value"].toInt() > 0) list.push(item);
  return list;
}

}  // namespace

BonusPrize::BonusPrize(const Catch& caught, int64_t coins, double times, const Value& items)
    : BonusPrize(caught.room, caught.seat, caught.fish.empty() ? nullptr : &caught.kind(),
                 caught.level, coins, times, items) {}

BonusPrize::BonusPrize(Room& room, SeatRecord& winner, const FishKind* kind, int level,
                       int64_t coins, double times, const Value& items)
    : seat(winner.seat),
      isOwn(winner.isSelf),
      listedItems(isOwn ? allItems(coins, items) : Value::list()),
      flyingItems(isOwn ? Value::list() : allItems(0, items)),
      winnings_(room, winner, allItems(coins, items)),
      level_(level),
      kind_(kind),
      times_(times) {}

void BonusPrize::settle() {
  if (std::exchange(isSettled_, true)) return;
  Room* room = Room::current();
  Hold coins = winnings_.takeCoins();
  const int64_t amount = coins.amount();
  if (room && room->seat(seat) && coins.hasPurse() && amount > 0) {
    room->part<Coins>()->burst(from, seat, std::move(coins), int(times_));
    if (kind_) showPlate(*room, {seat, *kind_, amount, level_, times_, std::max(1., times_ / 4)});
  }
  coins.releaseAll();
  // Without a room the list has to show everything.
  const Value& shownItems = room ? listedItems : winnings_.items;
  if (!isOwn || shownItems.empty()) return showItems();
  winnings_.reveal();
  hall().show_RewardList(shownItems, room, [self = shared_from_this()] { self->showItems(); });
}

void BonusPrize::showItems() {
  Room* room = Room::current();
  winnings_.reveal();
  if (!room) return;
  room->part<Coins>()->showItems(from, seat, flyingItems, counterX);
  if (const auto callback = std::exchange(itemsShown, nullptr)) callback(*room);
}
