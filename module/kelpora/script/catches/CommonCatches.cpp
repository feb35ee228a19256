// Catches by normal shots and by the ghost ship, and other wins.
#include "engine/core/PathPoint.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/data/FishType.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/utils/Shake.h"
#include "module/kelpora/script/wins/Plates.h"

namespace {

// For a fish that is worth a lot or kills many others, the player also sees the sum in the middle.
void showOwnBigWin(Catch& caught) {
  if (caught.seat.isSelf && caught.fishList.size()) showBigWin(caught.room, caught.wonCoins);
}

void showExplosion(Catch& caught) {
  Coins& coinsLayer = caught.coinsLayer();
  showEffect("fuse", coinsLayer, caught.position, [&coinsLayer, position = caught.position] {
    showEffect("bomb", coinsLayer, position);
  });
  showOwnBigWin(caught);
}

// Draws a lightning bolt from the eel to each of the other fish.
void showLightningBolts(Catch& caught) {
  constexpr float kBoltLength = 400;  // of its figure, in points
  for (size_t i = 1; i < caught.fishList.size(); ++i) {
    const Vec2 offset = caught.fishList[i].fish->getPosition() - caught.position;
    Node& bolt = showEffect("bolt", caught.coinsLayer(), caught.position);
    bolt.setScaleX(offset.length() / kBoltLength);
    bolt.setRotation(-headingOf(offset));
  }
  if (caught.fishList.size() > 1) showEffect("eel", caught.coinsLayer(), caught.position);
  showOwnBigWin(caught);
}

const bool areShotRulesAdded = Catch::addRules(
    {"kvor_fish_catch", Room::OnlyWithRoomState},
    {{},
     {.type = FishType::EFT_NetGroup, .extraStep = showOwnBigWin},
     {.type = FishType::EFT_King, .extraStep = showOwnBigWin},
     {.type = FishType::EFT_Bomb, .othersDieAfter = 1.3, .extraStep = showExplosion},
     {.type = FishType::EFT_ElectricEel,
      .firstDiesAfter = 2.7,
      .othersDieAfter = 2.7,
      .extraStep = showLightningBolts}});

// Cards fly to their counters.
const bool areCardRulesAdded =
    Catch::addRules({"kvor_catch_color_fish"}, {{.itemTargetX = 640}}) &&
    Catch::addRules({"kvor_universal_rich_fish_catch", Room::OnlyWithRoomState},
                    {{.itemTargetX = 640}});

// The ghost ship fires. Its score is paid even if it hits nothing.
void showShipAttack(Catch& caught) {
  shake(caught.room, 0.09, 5);
  showBigWin(caught.room, caught.message["shipBombGold"].toInt());
  const Value addedItems = itemsOf(caught.message["addGrowId"], caught.message["addGrowValue"]);
  if (const int64_t score = amountOf(addedItems, Grow::Pirate_Integral))
    showWinPlate(caught.room, caught.seat.seatNumber, "big 40", score);
}

// The server sends no separate total of its points. So the rule has an itemTargetX.
const bool areShipRulesAdded = Catch::addRules({.name = "fish_ghost_ship_bomb",
                                                .fishField = "fishIds",
                                                .wonCoinsField = "shipBombGold",
                                                .cannonLevelField = "",
                                                .skillField = "",
                                                .itemsField = "addGrowId",
                                                .countsField = "addGrowValue"},
                                               {{.itemDelay = 1.5,
                                                 .itemTargetX = 590,
                                                 .showsWinPlate = false,
                                                 .countsForBounty = false,
                                                 .countsForTasks = false,
                                                 .extraStep = showShipAttack}});

const bool areHandlersAdded = Room::addHandlers({
    // A boss loses its armour, but isn't caught.
    {"kvor_boss_drop_scale",
     [](Room& room, SeatRecord& seat, const Value& message) {
       const Fish* boss = room.part<FishField>()->find(message["bossId"].toInt());
       if (!boss) return;
       if (boss->kind.hasArmour) showEffect("armour", *room.part<Coins>(), boss->aimPoint());
       const int64_t coins = message["scaleValue"].toInt();
       showArmourWinPlate(room, seat.seatNumber, coins);
       room.part<Guns>()->showWonCoins(seat.seatNumber, coins);
       room.fishCaught({seat, boss->kind, coins, false});  // doesn't count for tasks
     }},
    // Items that a dying fish drops.
    {"kvor_fish_dead_drop_goods",
     [](Room& room, SeatRecord& seat, const Value& message) {
       if (isDuplicate(room, message)) return;
       const Fish* fish = room.part<FishField>()->find(message["fishId"].toInt());
       room.part<Coins>()->dropItems(
           fish ? fish->getPosition() : FieldView::kMiddle, seat.seatNumber,
           itemsOf(message["growId"], message["growCnt"]), fish ? fish->kind.dropDelay : 0);
     }},
});

}  // namespace
