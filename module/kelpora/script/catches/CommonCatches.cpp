// Catches by normal shots and by the ghost ship, and other wins.
#include "engine/core/PathPoint.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/catches/Plates.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/def/FishType.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/effects/Shake.h"
#include "module/kelpora/script/guns/Guns.h"

namespace {

// For a fish that is worth a lot or kills many others, the player also sees the sum in the middle.
void celebrate(Catch& caught) {
  if (caught.seat.isSelf && caught.fish.size()) showBigWin(caught.room, caught.win);
}

void explode(Catch& caught) {
  Coins& coins = caught.coins();
  showEffect("fuse", coins, caught.from,
             [&coins, at = caught.from] { showEffect("bomb", coins, at); });
  celebrate(caught);
}

// Draws a lightning bolt from the eel to each of the other fish.
void electrify(Catch& caught) {
  constexpr float kBolt = 400;  // the length of its figure, in points
  for (size_t i = 1; i < caught.fish.size(); ++i) {
    const Vec2 way = caught.fish[i].fish->getPosition() - caught.from;
    Node& bolt = showEffect("bolt", caught.coins(), caught.from);
    bolt.setScaleX(way.length() / kBolt);
    bolt.setRotation(-headingOf(way));
  }
  if (caught.fish.size() > 1) showEffect("eel", caught.coins(), caught.from);
  celebrate(caught);
}

const bool shots =
    Catch::addRules({"kvor_fish_catch", Room::SinceState},
                    {{},
                     {.type = FishType::EFT_NetGroup, .showMore = celebrate},
                     {.type = FishType::EFT_King, .showMore = celebrate},
                     {.type = FishType::EFT_Bomb, .othersDieAfter = 1.3, .showMore = explode},
                     {.type = FishType::EFT_ElectricEel,
                      .firstDiesAfter = 2.7,
                      .othersDieAfter = 2.7,
                      .showMore = electrify}});

// Cards fly to their counters.
const bool cards =
    Catch::addRules({"kvor_catch_color_fish"}, {{.counterX = 640}}) &&
    Catch::addRules({"kvor_universal_rich_fish_catch", Room::SinceState}, {{.counterX = 640}});

// The ghost ship fires. Its score is paid even if it hits nothing.
void bombard(Catch& caught) {
  shake(caught.room, 0.09, 5);
  showBigWin(caught.room, caught.message["shipBombGold"].toInt());
  const Value gains = itemsOf(caught.message["addGrowId"], caught.message["addGrowValue"]);
  if (const int64_t score = amountOf(gains, Grow::Pirate_Integral))
    showPlate(caught.room, caught.seat.seat, "big 40", score);
}

const bool ship = Catch::addRules({.name = "fish_ghost_ship_bomb",
                                   .fish = "fishIds",
                                   .win = "shipBombGold",
                                   .level = "",
                                   .skill = "",
                                   .items = "addGrowId",
                                   .counts = "addGrowValue"},
                                  {{.itemsAfter = 1.5,
                                    .plate = false,
                                    .countsForBounty = false,
                                    .countsForTasks = false,
                                    .showMore = bombard}});

const bool wins = Room::addHandlers({
    // A boss loses its armour, but isn't caught.
    {"kvor_boss_drop_scale",
     [](Room& room, SeatRecord& seat, const Value& message) {
       const Fish* boss = room.part<FishField>()->find(message["bossId"].toInt());
       if (!boss) return;
       if (!boss->kind.armourBreak.empty())
         showEffect("armour", *room.part<Coins>(), boss->aimPoint());
       const int64_t coins = message["scaleValue"].toInt();
       showArmourPlate(room, seat.seat, coins);
       room.part<Guns>()->showWin(seat.seat, coins);
       room.caught({seat, boss->kind, coins, false});
     }},
    // Items that a dying fish drops.
    {"kvor_fish_dead_drop_goods",
     [](Room& room, SeatRecord& seat, const Value& drop) {
       if (isDuplicate(room, drop)) return;
       const Fish* fish = room.part<FishField>()->find(drop["fishId"].toInt());
       room.part<Coins>()->dropItems(fish ? fish->getPosition() : FieldView::kMiddle, seat.seat,
                                     itemsOf(drop["growId"], drop["growCnt"]),
                                     fish ? fish->kind.dropDelay : 0);
     }},
});

}  // namespace
