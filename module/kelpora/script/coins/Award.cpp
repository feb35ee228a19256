/*
 * Pays prizes to the player's own seat and shows them through the room's `Coins`. `drop` does both
 * at once, while `award` first opens the list and holds the gold back in the purse until the list
 * hands over. Both do nothing without an own seat or without items.
 */
#include "module/kelpora/script/coins/Award.h"

#include <memory>

#include "module/hall2/script/Hall.h"
#include "module/kelpora/script/coins/Coins.h"
#include "module/kelpora/script/def/KelporaDef.h"
#include "module/public/script/utils/Items.h"

namespace {

void payGold(Room& room, SeatRecord& own, int64_t gold) {
  if (gold) room.setGold(own, own.purse.gold + gold);
}

}  // namespace

void drop(Room& room, const Value& items) {
  SeatRecord* own = room.own();
  if (!own || items.empty()) return;
  payGold(room, *own, countOf(items, Grow::GOLD));
  room.part<Coins>()->prizes(own->seat, items);
}

void award(Room& room, const Value& items, std::function<void()> then) {
  SeatRecord* own = room.own();
  if (!own || items.empty()) return;
  const int64_t gold = countOf(items, Grow::GOLD);
  // A new state of the room brings all counts anew, and takes this away with the other shows.
  Node& waiting = room.part<Coins>()->addChild(make<Node>());
  // Held before it is paid, so that the purse doesn't show the new gold for a moment. The callback
  // shares the hold and gives it back.
  const auto held = std::make_shared<Hold>(own->purse.hold(gold));
  payGold(room, *own, gold);
  hall().show_RewardList(
      items, &waiting,
      [&room, held, items] {
        held->giveBack();
        // The player may have left the seat while the list was open.
        if (room.own()) room.part<Coins>()->prizes(room.own()->seat, items);
      },
      [&waiting, then = std::move(then)] {
        waiting.removeFromParent();
        if (then) then();
      });
}
