/*
 * Credits won items to a seat at once, but holds back the display of the new counts until an
 * animation reveals them. The constructor does the booking, the methods release the held back
 * counts, and the destructor falls back to a list if nothing has shown the items.
 * giveAndShowItems() keeps such an object in a node of the room while the list is open, and lets
 * the items fly when it is closed.
 */
#include "module/kelpora/script/wins/Winnings.h"

#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/wins/Coins.h"
#include "module/public/script/utils/Items.h"

// For the seat of another player, isListSkipped_ starts as true, so the destructor never opens a
// list for it.
Winnings::Winnings(Room& room, SeatRecord& seat, const Value& items)
    : seatNumber(seat.seatNumber), items(items), room_(room), isListSkipped_(!seat.isSelf) {
  for (const Value& item : items) {
    const int growId = int(item["growId"].toInt());
    const RoomItem* roomItem = tables().items.getRecordById(growId);
    // Gold is booked below as one sum. An item without a record in the table is still added here.
    if (growId != Grow::GOLD && (!roomItem || !roomItem->isTotalSentSeparately))
      heldBackItems_.push_back(seat.addWonItem(growId, item["value"].toInt()));
  }
  const int64_t coins = amountOf(items, Grow::GOLD);
  if (!coins) return;
  room.addGold(seat, coins);
  heldBackCoins_ = seat.purse().holdBack(coins);
}

Winnings::~Winnings() {
  // The list may be shown after this object is gone, so the callback has its own copy of the
  // items.
  if (!isListSkipped_ && !items.empty())
    runWhenLoggedIn([items = items] { hall().show_RewardList(items); });
}

const Value& Winnings::takeItemsForList() {
  isListSkipped_ = true;
  return items;
}

void Winnings::showNewCounts() {
  isListSkipped_ = true;
  heldBackItems_.clear();
  heldBackCoins_.releaseAll();
}

void Winnings::showNewCountsFirst() {
  heldBackItems_.clear();
  heldBackCoins_ = HeldBackWin(heldBackCoins_.amount());  // flyToWinner() still shows the amount
}

void Winnings::flyToWinner(Vec2 rowMiddle) {
  // Read the amount first, because showNewCounts() releases it.
  const int64_t coins = heldBackCoins_.amount();
  showNewCounts();
  room_.part<Coins>()->showOwnedItems(rowMiddle, seatNumber, items);
  if (coins) room_.part<Guns>()->showWonCoins(seatNumber, coins);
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
  if (!room.ownSeat()) return;
  if (items.empty()) return done ? done() : void();  // the server has sent only new totals
  WinningsHolder& holder = room.part<Coins>()->addChild(make<WinningsHolder>(room, items));
  // takeItemsForList() also keeps the destructor of the holder from showing the same list again.
  hall().show_RewardList(
      holder.winnings.takeItemsForList(), &hall(),
      [holder = Weak(&holder)] {
        // The room can remove the holder while the list is open. Then there is nothing left to
        // animate.
        if (!holder) return;
        holder->winnings.flyToWinner();
        holder->removeFromParent();
      },
      [done = std::move(done)] {
        if (done && Room::current()) done();
      });
}
