#include "module/kelpora/script/bonus/BonusPrize.h"

#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/kelpora/script/catches/Plates.h"

namespace {

// One list with the coins first. Gold in `items` is left out: it is the same as `coins`.
Value all(int64_t coins, const Value& items) {
  Value all = Value::list();
  if (coins > 0) all.push({{"growId", Grow::GOLD}, {"value", coins}});
  for (const Value& item : items)
    if (item["growId"] != Grow::GOLD && item["value"].toInt() > 0) all.push(item);
  return all;
}

}  // namespace

BonusPrize::BonusPrize(const Catch& caught, int64_t coins, double times, const Value& items)
    : BonusPrize(caught.room, caught.seat, caught.fish.empty() ? nullptr : &caught.kind(),
                 caught.level, coins, times, items) {}

BonusPrize::BonusPrize(Room& room, SeatRecord& winner, const FishKind* kind, int level,
                       int64_t coins, double times, const Value& items)
    : seat(winner.seat),
      isOwn(winner.isSelf),
      listed(isOwn ? all(coins, items) : Value::list()),
      flying(isOwn ? Value::list() : all(0, items)),
      won_(room, winner, all(coins, items)),
      level_(level),
      kind_(kind),
      times_(times) {}

void BonusPrize::settle() {
  if (std::exchange(isSettled_, true)) return;
  Room* room = Room::current();
  Hold coins = won_.takeCoins();
  const int64_t sum = coins.amount();
  if (room && room->seat(seat) && coins.matters() && sum > 0) {
    room->part<Coins>()->burst(from, seat, std::move(coins), int(times_));
    if (kind_) showPlate(*room, {seat, *kind_, sum, level_, times_, std::max(1., times_ / 4)});
  }
  coins.releaseAll();
  // Without a room the list has to show everything.
  const Value& shown = room ? listed : won_.items;
  if (!isOwn || shown.empty()) return fly();
  won_.reveal();
  hall().show_RewardList(shown, room, [self = shared_from_this()] { self->fly(); });
}

void BonusPrize::fly() {
  Room* room = Room::current();
  won_.reveal();
  if (!room) return;
  room->part<Coins>()->fall(from, seat, flying, counter);
  if (const auto also = std::exchange(then, nullptr)) also(*room);
}
