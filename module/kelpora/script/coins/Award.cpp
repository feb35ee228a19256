#include "module/kelpora/script/coins/Award.h"

#include <memory>

#include "module/hall2/script/Hall.h"
#include "module/kelpora/script/coins/Coins.h"
#include "module/kelpora/script/def/KelporaDef.h"

void award(Room& room, const Value& items, std::function<void()> then) {
  SeatRecord* own = room.own();
  if (!own || items.empty()) return;
  int64_t gold = 0;
  for (const Value& item : items)
    if (item["growId"] == Grow::GOLD) gold += item["value"].toInt();

  // A new state of the room brings all counts anew, and takes this away with the other shows.
  Node& waiting = room.part<Coins>()->addChild(make<Node>());
  const auto held = std::make_shared<Hold>(own->purse.hold(gold));
  if (gold) room.setGold(*own, own->purse.gold + gold);
  hall().show_RewardList(
      items, &waiting,
      [&room, held, items] {
        held->giveBack();
        if (room.own()) room.part<Coins>()->prizes(room.own()->seat, items);
      },
      [&waiting, then = std::move(then)] {
        waiting.removeFromParent();
        if (then) then();
      });
}
