/*
 * Books winnings at once but holds back their display until a show reveals them. The constructor
 * adds up the coins and collects a hold for each count that must wait. fall() lets go of these and
 * starts the falling goods, and award() ties that to the reward list.
 */
#include "module/kelpora/script/shows/Winnings.h"

#include <memory>
#include <utility>

#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/coins/Coins.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/guns/Guns.h"

Winnings::Winnings(Room& room, SeatRecord& seat, const Value& items)
    : seat(seat.seat), items(items), room_(room) {
  for (const Value& item : items) {
    const int id = int(item["growId"].toInt());
    const int64_t count = item["value"].toInt();
    const RoomItem* row = tables().items.getRecordById(id);
    // Coins are summed for a single hold below. Other items are held unless their table row marks
    // them as pushed.
    if (id == Grow::GOLD)
      coins_ += count;
    else if (!row || !row->isPushed)
      held_.push_back(seat.win(id, count));
  }
  if (!coins_) return;
  room.addGold(seat, coins_);
  held_.push_back(seat.purse.hold(coins_));
}

void Winnings::fall(Vec2 middle) {
  reveal();
  room_.part<Coins>()->fall(middle, seat, items);
  // The exchange sets the sum to 0, so another call doesn't report the coins to the guns again.
  if (const int64_t coins = std::exchange(coins_, 0)) room_.part<Guns>()->won(seat, coins);
}

void award(Room& room, const Value& items, std::function<void()> then) {
  SeatRecord* own = room.own();
  if (!own || items.empty()) return;
  // A new state of the room brings all counts anew, and takes this away with the other shows.
  Node& waiting = room.part<Coins>()->addChild(make<Node>());
  // Shared with the callback, because the winnings must outlive this function.
  const auto won = std::make_shared<Winnings>(room, *own, items);
  hall().show_RewardList(
      items, &waiting, [won] { won->fall(); },
      [&waiting, then = std::move(then)] {
        waiting.removeFromParent();
        if (then) then();
      });
}
