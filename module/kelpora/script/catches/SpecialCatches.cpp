// Catches of special fish that have separate messages. Most of them need only rules.

#include "module/kelpora/script/catches/BlackHole.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/wins/Plates.h"

namespace {

// The items of a bubble fish fly from the middle of the room, those of a fragment fish from the
// fish.
const bool itemFishRules =
    Catch::addRules(
        {.name = "fish_bubble_catch", .wonCoinsField = "fishGold", .countsField = "growValue"},
        {{.beforeShowing = [](Catch& caught) { caught.position = FieldView::kMiddle; }}}) &&
    Catch::addRules(
        {.name = "fish_fragment_catch", .wonCoinsField = "fishGold", .countsField = "growValue"},
        {{.showsWinPlate = false}});

// The ghost captain drops items, but no coins.
const bool areRulesAdded = Catch::addRules({.name = "fish_shipmaster_catch",
                                            .wonCoinsField = "",
                                            .cannonLevelField = "",
                                            .skillField = "",
                                            .itemsField = "goodsId",
                                            .countsField = "goodsCnt"},
                                           {{.hasFlyingCoins = false,
                                             .itemTargetX = 590,
                                             .showsWinPlate = false,
                                             .countsForBounty = false,
                                             .beforeShowing = clearWonCoins}});

// The coins appear when the hole has closed. The listed fish are removed even if the player has
// left.
void handleBlackHoleCatch(Room& room, const Value& message) {
  // The first id is the hole itself. The whole list goes on to `openBlackHole`.
  const Value& fishIds = message["fishIds"];
  // This comes before the duplicate check, so a repeated message can still refresh the gold, but
  // it drops no items and holds nothing back a second time.
  SeatRecord* seat = room.updateSeatGold(message);
  if (isDuplicate(room, message)) return;
  // The closing step below keeps this reference, because it needs the kind of the fish when the
  // hole has already removed it.
  const Ref<Fish> blackHoleFish(room.part<FishField>()->find(fishIds[0].toInt()));
  const Vec2 position = blackHoleFish ? blackHoleFish->getPosition() : FieldView::kMiddle;
  if (!seat) return void(openBlackHole(room, "blackHole", position, fishIds, [] {}));

  // Without the fish there is no kind for a sound or a plate, so the win counts as 0 here: nothing
  // is held back and the closing step returns at once.
  const int64_t coins = blackHoleFish ? message["holeGold"].toInt() : 0;
  const int cannonLevel = seat->reportedOrCurrentLevel(message["bulletLevel"].toInt());
  // The purse doesn't show the win until the coins land. The hold is shared, so that copies of the
  // closing step refer to the same one.
  auto heldBackCoins = std::make_shared<HeldBackWin>(seat->purse().holdBack(coins));
  // Items don't wait for the hole to close, unlike the coins.
  room.part<Coins>()->dropItems(position, seat->seatNumber,
                                itemsOf(message["growId"], message["growCnt"]), 0);
  if (blackHoleFish) {
    sounds().playFishDeadSound(blackHoleFish->kind, seat->isSelf);
    room.fishCaught({*seat, blackHoleFish->kind, coins});
  }
  openBlackHole(room, "blackHole", position, fishIds,
                [&room, heldBackCoins, position, coins, cannonLevel, blackHoleFish,
                 seatNumber = seat->seatNumber] {
                  // A new state of the room can replace the purse while the hole is open, and then
                  // there is nothing left to pay out. The test of `coins` also guards the fish: a
                  // sum other than 0 means that it was found.
                  if (!coins || !heldBackCoins->isPurseAlive()) return;
                  // 3000 coins at level 20 give 150, for which `burst` takes the tier that starts
                  // at 100, with 14 coins.
                  const double multiplier = double(coins) / cannonLevel;
                  room.part<Coins>()->burst(position, seatNumber, std::move(*heldBackCoins),
                                            int(multiplier));
                  showWinPlate(room, {.seatNumber = seatNumber,
                                      .fishKind = blackHoleFish->kind,
                                      .coins = coins,
                                      .cannonLevel = cannonLevel,
                                      .multiplier = multiplier});
                });
  // Reported after the win is held back, so that listeners find the purse in that state.
  room.seatChanged(*seat);
}

// The constant exists for its initializer, which registers the handlers while static objects are
// set up.
const bool areHandlersAdded = Room::addHandlers({
    {"fish_black_hole_catch", handleBlackHoleCatch},
    {"fish_sunwukong_monkey_coin",
     [](Room& room, const Value& message) {
       if (Fish* fish = room.part<FishField>()->find(message["fishId"].toInt()))
         fish->raiseCoinCounterTo(message["monkeyCoin"].toInt());
     }},
    {"fish_bubble_update_score",
     [](Room& room, const Value& message) {
       Fish* fish = room.part<FishField>()->find(message["fishId"].toInt());
       // A message without a score leaves the multiplier as it is.
       if (fish && message.has("scoreValue")) fish->setMultiplier(message["scoreValue"].toInt());
     }},
});

}  // namespace
