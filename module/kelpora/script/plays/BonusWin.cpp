/*
 * Pays out what a catch has won, in two stages. The constructor puts the coins on hold in the
 * winner's purse and sorts the items: the player's own go to a list, those of others fly. settle()
 * then bursts the coins and, for the player himself, shows the list first; fly() comes after that
 * and ends with the `then` callback.
 */
#include "module/kelpora/script/plays/BonusWin.h"

#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/kelpora/script/catches/Plates.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/Tables.h"

BonusWin::BonusWin(const Catch& caught, int64_t coins, double times, const Value& items)
    : BonusWin(caught.seat, caught.prey.empty() ? nullptr : &caught.kind(), caught.level, coins,
               times, items) {}

BonusWin::BonusWin(SeatRecord& winner, const FishKind* kind, int level, int64_t coins, double times,
                   const Value& items)
    : seat(winner.seat),
      isOwn(winner.isSelf),
      listed(Value::list()),
      flying(Value::list()),
      level_(level),
      kind_(kind),
      times_(times),
      coins_(winner.purse.hold(coins)) {
  // The coins head the player's own list, so the loop skips gold items, which would show them
  // twice.
  if (isOwn) listed.push({{"growId", Grow::GOLD}, {"value", coins}});
  for (const Value& item : items) {
    const int id = int(item["growId"].toInt());
    if (id == Grow::GOLD || item["value"].toInt() <= 0) continue;
    (isOwn ? listed : flying).push(item);
    const RoomItem* row = tables().items.getRecordById(id);
    if (!row || !row->isPushed) counts_.push_back(winner.win(id, item["value"].toInt()));
  }
}

void BonusWin::settle() {
  // A second call does nothing, so the coins can't burst twice.
  if (std::exchange(isSettled_, true)) return;
  Room* room = Room::current();
  // Read before coins_ is moved into the burst.
  const int64_t coins = coins_.amount();
  if (room && room->seat(seat) && coins_.matters() && coins > 0) {
    room->part<Coins>()->burst(from, seat, std::move(coins_), int(times_));
    // The last value is a quarter of the multiplier but at least 1: 20 gives 5, and 2 gives 1.
    if (kind_) showPlate(*room, {seat, *kind_, coins, level_, times_, std::max(1., times_ / 4)});
  }
  coins_.giveBack();
  if (!isOwn || listed.empty()) return fly();
  counts_.clear();
  // The callback holds a shared pointer, so this object outlives the wait for the list.
  hall().show_RewardList(listed, room, [self = shared_from_this()] { self->fly(); });
}

void BonusWin::fly() {
  Room* room = Room::current();
  counts_.clear();
  if (!room) return;
  room->part<Coins>()->fall(from, seat, flying, counter);
  // Cleared before it is called, so it runs at most once.
  if (const auto also = std::exchange(then, nullptr)) also(*room);
}
