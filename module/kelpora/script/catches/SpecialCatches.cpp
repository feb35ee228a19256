// Catches of special fish that have separate messages. Most of them need only rules.

#include "module/kelpora/script/catches/BlackHole.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/catches/Plates.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"

namespace {

// The items of a bubble fish fly from the middle of the room, those of a fragment fish from the
// fish.
const bool simple =
    Catch::addRules({.name = "fish_bubble_catch", .win = "fishGold", .counts = "growValue"},
                    {{.prepare = [](Catch& caught) { caught.from = FieldView::kMiddle; }}}) &&
    Catch::addRules({.name = "fish_fragment_catch", .win = "fishGold", .counts = "growValue"},
                    {{.plate = false}});

// The ghost captain drops items, but no coins.
const bool captain = Catch::addRules({.name = "fish_shipmaster_catch",
                                      .win = "",
                                      .level = "",
                                      .skill = "",
                                      .items = "goodsId",
                                      .counts = "goodsCnt"},
                                     {{.coins = false,
                                       .counterX = 590,
                                       .plate = false,
                                       .countsForBounty = false,
                                       .prepare = payNothing}});

// The coins appear when the hole has closed. The listed fish are removed even if the player has
// left.
void swallow(Room& room, const Value& message) {
  const Value& ids = message["fishIds"];
  SeatRecord* seat = room.updateSeat(message);
  if (isDuplicate(room, message)) return;
  const Ref<Fish> fish(room.part<FishField>()->find(ids[0].toInt()));
  const Vec2 at = fish ? fish->getPosition() : FieldView::kMiddle;
  if (!seat) return void(openHole(room, "blackHole", at, ids, [] {}));

  const int64_t coins = fish ? message["holeGold"].toInt() : 0;
  const int level = seat->levelOf(message["bulletLevel"].toInt());
  auto coinHold = std::make_shared<Hold>(seat->purse().hold(coins));
  room.part<Coins>()->dropItems(at, seat->seat, itemsOf(message["growId"], message["growCnt"]), 0);
  if (fish) {
    sounds().playFishDeadSound(fish->kind, seat->isSelf);
    room.caught({*seat, fish->kind, coins});
  }
  openHole(room, "blackHole", at, ids,
           [&room, coinHold, at, coins, level, fish, seatNumber = seat->seat] {
             if (!coins || !coinHold->hasPurse()) return;
             const double times = double(coins) / level;
             room.part<Coins>()->burst(at, seatNumber, std::move(*coinHold), int(times));
             showPlate(room, {.seat = seatNumber,
                              .kind = fish->kind,
                              .coins = coins,
                              .level = level,
                              .times = times});
           });
  room.seatChanged(*seat);
}

const bool others = Room::addHandlers({
    {"fish_black_hole_catch", swallow},
    {"fish_sunwukong_monkey_coin",
     [](Room& room, const Value& message) {
       if (Fish* fish = room.part<FishField>()->find(message["fishId"].toInt()))
         fish->raiseCounterTo(message["monkeyCoin"].toInt());
     }},
    {"fish_bubble_update_score",
     [](Room& room, const Value& message) {
       Fish* fish = room.part<FishField>()->find(message["fishId"].toInt());
       if (fish && message.has("scoreValue")) fish->setScore(message["scoreValue"].toInt());
     }},
});

}  // namespace
