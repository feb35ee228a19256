/*
 * Adds won goods to the seat at once but holds them back from the shown counts until a show
 * reveals them. The constructor takes the holds, and reveal() or flyToWinner() releases them. If
 * neither these nor takeItems() is called, the destructor shows the local player a list instead.
 */
#include "module/kelpora/script/animations/Winnings.h"

#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/HeldPrizes.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/coins/Coins.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/public/script/utils/Items.h"

Winnings::Winnings(Room& room, SeatRecord& seat, const Value& items)
    : seat(seat.seat), items(items), room_(room), isListSkipped_(!seat.isSelf) {
  for (const Value& item : items) {
    const int id = int(item["growId"].toInt());
    const RoomItem* roomItem = tables().items.getRecordById(id);
    // Gold is handled below. Items whose total the server sends separately are skipped, or they
    // would be counted twice; an id without a record is still added.
    if (id != Grow::GOLD && (!roomItem || !roomItem->isTotalSentSeparately))
      itemHolds_.push_back(seat.addWonItem(id, item["value"].toInt()));
  }
  const int64_t coins = amountOf(items, Grow::GOLD);
  if (!coins) return;
  room.addGold(seat, coins);
  coinHold_ = seat.purse().hold(coins);
}

Winnings::~Winnings() {
  // The lambda copies the items, because it can run after this object is gone.
  if (!isListSkipped_ && !items.empty())
    runWhenLoggedIn([items = items] { hall().show_RewardList(items); });
}

const Value& Winnings::takeItems() {
  isListSkipped_ = true;
  return items;
}

void Winnings::reveal() {
  isListSkipped_ = true;
  itemHolds_.clear();
  coinHold_.releaseAll();
}

void Winnings::flyToWinner(Vec2 middle) {
  // Read before reveal(), which releases the hold that knows the amount.
  const int64_t coins = coinHold_.amount();
  reveal();
  room_.part<Coins>()->showItems(middle, seat, items);
  if (coins) room_.part<Guns>()->showWin(seat, coins);
}

namespace {

// A child of Coins, so it is removed with the other animations when the server sends the state of
// the room again. That contains all counts.
struct WinningsHolder : Node {
  WinningsHolder(Room& room, const Value& items) : winnings(room, *room.ownSeat(), items) {}
  Winnings winnings;
};

}  // namespace

void giveAndShowItems(Room& room, const Value& items, std::function<void()> done) {
  // Without an own seat nothing is given and done isn't called. WinningsHolder relies on this
  // check, as it dereferences the seat.
  if (!room.ownSeat()) return;
  if (items.empty()) return done ? done() : void();  // the server has sent only new totals
  WinningsHolder& holder = room.part<Coins>()->addChild(make<WinningsHolder>(room, items));
  hall().show_RewardList(
      holder.winnings.takeItems(), &hall(),
      [holder = Weak(&holder)] {
        // The holder may have been removed while the list was open; then nothing is left to fly.
        if (!holder) return;
        holder->winnings.flyToWinner();
        holder->removeFromParent();
      },
      [done = std::move(done)] {
        // Skipped if the player has left the room in the meantime.
        if (done && Room::current()) done();
      });
}
