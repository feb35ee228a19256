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
    : seat(seat.seat), items(items), room_(room), needsNoList_(!seat.isSelf) {
  for (const Value& item : items) {
    const int id = int(item["growId"].toInt());
    const RoomItem* row = tables().items.getRecordById(id);
    if (id != Grow::GOLD && (!row || !row->isPushed))
      held_.push_back(seat.addWonItem(id, item["value"].toInt()));
  }
  const int64_t coins = countOf(items, Grow::GOLD);
  if (!coins) return;
  room.addGold(seat, coins);
  coins_ = seat.purse().hold(coins);
}

Winnings::~Winnings() {
  if (!needsNoList_ && !items.empty())
    runWhenLoggedIn([items = items] { hall().show_RewardList(items); });
}

const Value& Winnings::takeList() {
  needsNoList_ = true;
  return items;
}

void Winnings::reveal() {
  needsNoList_ = true;
  held_.clear();
  coins_.releaseAll();
}

void Winnings::fall(Vec2 middle) {
  const int64_t coins = coins_.amount();
  reveal();
  room_.part<Coins>()->fall(middle, seat, items);
  if (coins) room_.part<Guns>()->showWin(seat, coins);
}

namespace {

// A child of Coins, so it is removed with the other animations when the server sends the state of
// the room again. That contains all counts.
struct Awarded : Node {
  Awarded(Room& room, const Value& items) : won(room, *room.ownSeat(), items) {}
  Winnings won;
};

}  // namespace

void award(Room& room, const Value& items, std::function<void()> then) {
  if (!room.ownSeat()) return;
  if (items.empty()) return then ? then() : void();  // the server has sent only new totals
  Awarded& awarded = room.part<Coins>()->addChild(make<Awarded>(room, items));
  hall().show_RewardList(
      awarded.won.takeList(), &hall(),
      [awarded = Weak(&awarded)] {
        if (!awarded) return;
        awarded->won.fall();
        awarded->removeFromParent();
      },
      [then = std::move(then)] {
        if (then && Room::current()) then();
      });
}
