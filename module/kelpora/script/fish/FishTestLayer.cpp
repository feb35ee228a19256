/*
 * Fills a panel with one button per registered test and runs the chosen test on the current room.
 * Tests are label and function pairs in one shared list, which the constants below fill through
 * addTests during static initialization, before a layer is built. When the layer is created, it
 * makes a grid row from each label, and a click looks the label up in the list again. The tests
 * call the room's parts directly or change the player's own seat record and then announce it.
 * Separately, the layer can add single fish from two numbers typed into text fields.
 */
#include "module/kelpora/script/fish/FishTestLayer.h"

#include "engine/action/Actions.h"
#include "engine/core/Text.h"
#include "engine/ui/TextField.h"
#include "module/config/config.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/animations/GoldenKing.h"
#include "module/kelpora/script/animations/WinAnimations.h"
#include "module/kelpora/script/catches/Lottery.h"
#include "module/kelpora/script/catches/Plates.h"
#include "module/kelpora/script/coins/Coins.h"
#include "module/kelpora/script/data/FishPathConfig.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/def/KelporaDef.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/fish/ArrivalBanners.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/guns/Relief.h"
#include "module/kelpora/script/skills/EnergyAnimations.h"
#include "module/kelpora/script/unopened/JackpotSlot.h"
#include "module/kelpora/script/unopened/LotteryBox.h"
#include "module/public/script/utils/Items.h"

REGISTER_ROOM_PART(FishTestLayer, RoomLayer::Front, [](const Zone&) { return config().showError; });

namespace {

std::vector<FishTestLayer::Test>& allTests() {
  // A function-local static is built on first use. Constants in other source files may call
  // addTests before this file's globals are initialized, so a plain global vector might not exist
  // yet.
  static std::vector<FishTestLayer::Test> tests;
  return tests;
}

void forEachFish(Room& room, const std::function<void(Fish&)>& act) {
  // Iterates over a copy, because `act` may take fish out of the field, as the test that kills
  // them all does. Removing from the container being looped over could invalidate the loop's
  // iterators.
  const auto allFish = room.part<FishField>()->all();
  for (const auto& [id, fish] : allFish) act(*fish);
}

// The constant exists to make addTests run at program start; its value isn't read.
const bool fishTests = FishTestLayer::addTests({
    {"全屏冰冻",
     [](Room& room) {
       const double now = room.clock.now();
       room.part<FishField>()->freeze(now, now + 5);
     }},
    {"眩晕", [](Room& room) { forEachFish(room, [](Fish& fish) { fish.stun(3); }); }},
    {"受击", [](Room& room) { forEachFish(room, [](Fish& fish) { fish.flinch(); }); }},
    {"鱼潮", [](Room& room) { room.handleMsg({.name = "kvor_scene_change"}); }},
    {"首领来袭",
     [](Room& room) {
       // The record is dereferenced at once, so the fish table must contain this name.
       room.part<ArrivalBanners>()->announce(*tables().fish.getRecordByName("santoulong"), false);
     }},
    {"钩子瞄准", [](Room& room) { room.part<FishField>()->showTargets(true, false); }},
    {"鱼雷瞄准", [](Room& room) { room.part<FishField>()->showTargets(false, true); }},
    {"取消瞄准", [](Room& room) { room.part<FishField>()->showTargets(false, false); }},
    {"全部死亡",
     [](Room& room) {
       FishField& field = *room.part<FishField>();
       // The fish leaves the field first, and die() then runs on what remove() hands back.
       forEachFish(room, [&](Fish& fish) { field.remove(fish.id)->die(); });
     }},
});

// Requires that the player has a seat: room.ownSeat() is a pointer, and it is null while he has
// none.
SeatRecord& ownSeat(Room& room) { return *room.ownSeat(); }

// Starts a prop for 10 seconds, or ends the running one if `prop` is 0. Both fields are written
// before seatChanged fires, so its listeners see a consistent record.
void useProp(Room& room, int prop) {
  ownSeat(room).runningProp = prop;
  ownSeat(room).propSecondsLeft = prop ? 10 : 0;
  room.seatChanged(ownSeat(room));
}

Value sampleItems() {
  return itemsOf(Value::list({Grow::KELPORA_GROW_DIAMOND, Grow::KVOR_OCEAN_STAR_ID}),
                 Value::list({5, 2}));
}

// Uses the first skin that aims at several fish with the lock prop.
void useSplitGun(Room& room) {
  const auto& skins = tables().skins.getRecords();
  const auto skin =
      std::ranges::find_if(skins, [](auto& candidate) { return candidate.lock.ghostNum > 1; });
  // The skin is set before useProp, whose seatChanged call then announces skin and prop together.
  // If no skin qualifies, the current one stays and just the lock prop starts.
  if (skin != skins.end()) ownSeat(room).skinId = skin->growId;
  useProp(room, KelporaDef::Prop_Lock);
}

const bool seatTests = FishTestLayer::addTests({
    {"分身炮", useSplitGun},
    {"锁定炮", [](Room& room) { useProp(room, KelporaDef::Prop_Lock); }},
    {"狂暴炮", [](Room& room) { useProp(room, KelporaDef::Prop_Violent); }},
    {"普通炮", [](Room& room) { useProp(room, 0); }},
    {"炮台按钮", [](Room& room) { room.part<GunMenu>()->toggle(); }},
    {"破产补助", [](Room& room) { room.part<Relief>()->offerIfNeeded(ownSeat(room)); }},
    {"添加玩家",
     [](Room& room) {
       // Each press fills one seat, the lowest free one: with seats 0 and 1 taken, it calls sit(2,
       // 3) and returns. With all four taken, nothing happens.
       for (int seat = 0; seat < 4; ++seat) {
         if (room.seat(seat)) continue;
         SeatRecord& player = *room.roomData.sit(seat, seat + 1);
         // Set before playerSeated fires, so that its listeners already find the player entered.
         player.entered = true;
         return room.playerSeated(player);
       }
     }},
    {"掉金币",
     [](Room& room) { room.part<Coins>()->burst(FieldView::kMiddle, ownSeat(room).seat, {}, 20); }},
    {"爆炸金币",
     [](Room& room) {
       room.part<Coins>()->burst(FieldView::kMiddle, ownSeat(room).seat, {}, 500);
     }},
    {"掉落物品",
     [](Room& room) {
       room.part<Coins>()->dropItems(FieldView::kMiddle, ownSeat(room).seat, sampleItems());
     }},
    {"分红", [](Room& room) { room.part<Coins>()->dropPrizes(ownSeat(room).seat, sampleItems()); }},
    {"破甲",
     [](Room& room) {
       showEffect("armour", *room.part<Coins>(), FieldView::kMiddle);
       showArmourPlate(room, ownSeat(room).seat, 10'000);
     }},
    {"大招Boss弹板", [](Room& room) { showBigWin(room, 10'000'000); }},
});

// No zone uses this box yet.
LotteryBox& lotteryBox(Room& room) {
  WinAnimations& animations = *room.part<WinAnimations>();
  // The box is found again by its name, so repeated presses share one box. The test that pulls
  // down a card thus works on the box that the card was pushed to.
  if (Node* box = animations.findChild("LotteryBox")) return dynamic_cast<LotteryBox&>(*box);
  auto& box = animations.addChild(make<LotteryBox>(), 0, "LotteryBox");
  box.setPosition(FieldView::kMiddle + Vec2{0, 220});
  return box;
}

const bool animationTests = FishTestLayer::addTests({
    {"一等奖弹板",
     [](Room& room) {
       celebrate(room, {.seat = ownSeat(room).seat,
                        .grade = JackpotResult::First,
                        .coins = 100'000'000,
                        .share = 2500});
     }},
    {"二三等奖",
     [](Room& room) {
       constexpr double kVisibleSeconds = 9;
       auto& slot = room.part<WinAnimations>()->addChild(make<JackpotSlot>(room));
       slot.setPosition(FieldView::kMiddle + Vec2{0, 160});
       slot.setPool(123'456'789);
       slot.add({.seat = ownSeat(room).seat, .grade = JackpotResult::Third, .coins = 1'000'000});
       // Each press adds another slot, so each one removes itself after its 9 seconds.
       slot.runAction(sequence(wait(kVisibleSeconds), removeSelf()));
     }},
    {"奖励弹板",
     [](Room& room) {
       // Passes the rank after the current one, for example 8 for a player of rank 7, without
       // writing to the seat record here.
       room.part<WinAnimations>()->levelUp({room, ownSeat(room), sampleItems()},
                                           ownSeat(room).gameRank + 1);
     }},
    {"解锁炮台",
     [](Room& room) {
       room.part<WinAnimations>()->openGift({room, ownSeat(room), sampleItems()}, [] {});
     }},
    {"悬赏任务",
     [](Room& room) {
       WinAnimations& animations = *room.part<WinAnimations>();
       animations.endBounty(animations.addChild(make<Node>()), ownSeat(room).seat, sampleItems());
     }},
    {"十倍鱼王",
     [](Room& room) {
       const FishKind& king = *tables().fish.getRecordByName("dalongxiawang");
       // The amount is above 4,294,967,295, so it doesn't fit into 32 bits and also tries out wide
       // numbers.
       showKing(room, FieldView::kMiddle, {king, 10, 9'876'543'210, ownSeat(room).seat});
     }},
    {"捕获boss奖励", [](Room& room) { showBossWin(room, 15'000, 0); }},
    {"卡牌动画", [](Room& room) { flyCard(room, FieldView::kMiddle); }},
    {"雷神垂爆炸",
     [](Room& room) {
       for (const Vec2 corner : {Vec2{1280, 0}, Vec2{1280, 720}})
         strikeChain(*room.part<WinAnimations>(), {FieldView::kMiddle, corner});
     }},
    {"测试动画2", [](Room& room) { lotteryBox(room).pushCard({28, 31, 29}); }},
    {"测试动画3",
     [](Room& room) {
       LotteryBox& box = lotteryBox(room);
       box.pullDownTopCard();
       // The delay runs on the box itself, which the callback holds by reference.
       box.performWithDelay([&box] { box.recycleTopCard(); }, 1);
     }},
});

}  // namespace

bool FishTestLayer::addTests(std::initializer_list<Test> tests) {
  // Appends, so the tests of one call keep their order. The order between source files depends on
  // their static initialization, which the language leaves open.
  allTests().insert(allTests().end(), tests);
  return true;
}

FishTestLayer::FishTestLayer(Room& room) : ViewBase("kelpora/res/FishTests.csb"), room_(room) {
  create(kelpora(), "FishTestLayer", {});
}

void FishTestLayer::onCreate() {
  click("Button_show", [this] { setShown("Panel_tests", true); });
  click("Button_hide", [this] { setShown("Panel_tests", false); });
  click("Button_create", [this] { addFish(); });
  Value labels = Value::list();
  for (const Test& test : allTests()) labels.push(test.label);
  fillGrid("ListView_tests", "Panel_test", labels, [this](Row row, const Value& label) {
    row.setText("Button_test", label);
    // Captures the label by value, because the click comes long after this row callback has
    // returned.
    row.click("Button_test", [this, label] {
      setShown("Panel_tests", false);  // so that the result is visible
      // Labels act as keys and should be unique: if two tests share one, either button runs both.
      for (const Test& test : allTests())
        if (test.label == label.toText()) test.act(room_);
    });
  });
}

// Adds a fish with the entered kind and path, without a server.
void FishTestLayer::addFish() {
  // An empty field gives the fallback, so two empty fields ask for kind 1 on path 0.
  const auto numberIn = [this](const char* field, int fallback) {
    const std::string& text = part<TextField>(field).getText();
    return text.empty() ? fallback : int(toNumber(text));
  };
  // The counter is raised before it is negated: from 0, the ids run -1, -2, -3, and no two fish of
  // this layer share one.
  Spawn spawn{.id = -++spawnedFish_,
              .kind = tables().fish.getRecordById(numberIn("TextField_fish", 1)),
              .path = &tables().paths.getPath(numberIn("TextField_path", 0)),
              .startsAt = room_.clock.now()};
  // An unknown kind number gives a null record, and then no fish is added, though the id is used
  // up.
  if (spawn.kind) room_.part<FishField>()->add(std::move(spawn));
}
