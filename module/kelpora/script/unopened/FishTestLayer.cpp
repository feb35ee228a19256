/*
 * Collects named test actions in one list and offers each as a button in a panel over the room.
 * The rows below enter the list through addTests() while static objects are initialized, before a
 * FishTestLayer exists; onCreate() then builds the buttons from it. A tap hides the panel and runs
 * the action on the current room. The actions call the room's parts directly with made-up data, or
 * change the local seat record and emit the room's signals. A separate button adds a single fish
 * of a chosen kind on a chosen path.
 */
#include "module/kelpora/script/unopened/FishTestLayer.h"

#include "engine/core/Text.h"
#include "engine/node/Actions.h"
#include "engine/ui/TextField.h"
#include "module/config/config.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/catches/ArrivalBanners.h"
#include "module/kelpora/script/catches/LotteryFish.h"
#include "module/kelpora/script/data/FishPathConfig.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/guns/Relief.h"
#include "module/kelpora/script/unopened/GoldenKing.h"
#include "module/kelpora/script/unopened/JackpotSlot.h"
#include "module/kelpora/script/unopened/LotteryBox.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/weapons/EnergyAnimations.h"
#include "module/kelpora/script/wins/Coins.h"
#include "module/kelpora/script/wins/Plates.h"
#include "module/kelpora/script/wins/WinAnimations.h"
#include "module/public/script/utils/Items.h"

REGISTER_ROOM_PART(FishTestLayer, RoomLayer::Front,
                   [](const Zone&) { return config().isDeveloperMode; });

namespace {

// A static inside the function is constructed at the first call. The list therefore exists even
// when addTests() is called by the initializer of another static object, whatever the order of the
// source files.
std::vector<FishTestLayer::Test>& allTests() {
  static std::vector<FishTestLayer::Test> tests;
  return tests;
}

// Loops over a copy of the container, so that act may remove fish from the field without breaking
// the loop. The test that kills all fish depends on this.
void forEachFish(Room& room, const std::function<void(Fish&)>& act) {
  const auto allFish = room.part<FishField>()->allFish();
  for (const auto& [id, fish] : allFish) act(*fish);
}

// The constant exists only to have addTests() called during static initialization. Within this
// file the groups are initialized from top to bottom, which gives the order of their buttons.
const bool fishTests = FishTestLayer::addTests({
    {"全屏冰冻",
     [](Room& room) {
       // The freeze is given as a start and an end on the room's clock, here five seconds from
       // now.
       const double now = room.clock.now();
       room.part<FishField>()->freeze(now, now + 5);
     }},
    {"眩晕", [](Room& room) { forEachFish(room, [](Fish& fish) { fish.stun(3); }); }},
    {"受击", [](Room& room) { forEachFish(room, [](Fish& fish) { fish.showHit(); }); }},
    {"鱼潮", [](Room& room) { room.handleMsg({.name = "kvor_scene_change"}); }},
    {"首领来袭",
     [](Room& room) {
       // The fish table must contain this name, as the record is dereferenced at once. The same
       // holds for the king further below.
       room.part<ArrivalBanners>()->announce(*tables().fish.getRecordByName("santoulong"), false);
     }},
    {"钩子瞄准",
     [](Room& room) { room.part<FishField>()->showHookAndTorpedoTargets(true, false); }},
    {"鱼雷瞄准",
     [](Room& room) { room.part<FishField>()->showHookAndTorpedoTargets(false, true); }},
    {"取消瞄准",
     [](Room& room) { room.part<FishField>()->showHookAndTorpedoTargets(false, false); }},
    {"全部死亡",
     [](Room& room) {
       FishField& field = *room.part<FishField>();
       // The fish leaves the field first and only then plays its death, so the field no longer
       // counts it among its fish.
       forEachFish(room, [&](Fish& fish) { field.remove(fish.id)->die(); });
     }},
});

// Precondition: the player has a seat in the room. The tests that use this helper rely on it.
SeatRecord& ownSeat(Room& room) { return *room.ownSeat(); }

// Changes the seat record on this device only and sends no request. The signal then tells the
// listeners to show the new state, as for any other change of a seat. A propId of 0 stands for no
// prop and also clears the remaining time; other props get ten seconds.
void useProp(Room& room, int propId) {
  ownSeat(room).runningPropId = propId;
  ownSeat(room).propSecondsLeft = propId ? 10 : 0;
  room.seatChanged(ownSeat(room));
}

Value sampleItems() {
  return itemsOf(Value::list({Grow::KELPORA_GROW_DIAMOND, Grow::KVOR_OCEAN_STAR_ID}),
                 Value::list({5, 2}));
}

// Uses the first skin that aims at several fish with the lock prop.
void useSplitGun(Room& room) {
  const auto& skins = tables().skins.getRecords();
  const auto skin = std::ranges::find_if(
      skins, [](auto& candidate) { return candidate.lockShotRules.ghostNum > 1; });
  // The skin is set before useProp(), whose single signal then announces skin and prop together.
  // If no skin fits, the current one stays and only the lock prop starts.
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
       // Each tap fills one seat, the first free one of 0 to 3. If seats 0 and 1 are taken, the
       // new player gets seat 2; if all are taken, nothing happens.
       for (int seatNumber = 0; seatNumber < 4; ++seatNumber) {
         if (room.seat(seatNumber)) continue;
         SeatRecord& player = *room.roomData.giveSeatToPlayer(seatNumber, seatNumber + 1);
         // Must be set before the signal, so that the listeners already find it in the record.
         player.hasFullRecord = true;
         return room.playerSeated(player);
       }
     }},
    {"掉金币",
     [](Room& room) {
       room.part<Coins>()->burst(FieldView::kMiddle, ownSeat(room).seatNumber, {}, 20);
     }},
    {"爆炸金币",
     [](Room& room) {
       room.part<Coins>()->burst(FieldView::kMiddle, ownSeat(room).seatNumber, {}, 500);
     }},
    {"掉落物品",
     [](Room& room) {
       room.part<Coins>()->dropItems(FieldView::kMiddle, ownSeat(room).seatNumber, sampleItems());
     }},
    {"分红",
     [](Room& room) {
       room.part<Coins>()->dropItemRowInMiddle(ownSeat(room).seatNumber, sampleItems());
     }},
    {"破甲",
     [](Room& room) {
       // The effect and the plate are separate calls, and the test starts both at once.
       showEffect("armour", *room.part<Coins>(), FieldView::kMiddle);
       showArmourWinPlate(room, ownSeat(room).seatNumber, 10'000);
     }},
    {"大招Boss弹板", [](Room& room) { showBigWin(room, 10'000'000); }},
});

// No zone uses this box yet.
LotteryBox& lotteryBox(Room& room) {
  // Both tests of the box go through this helper, so cards pushed by one are there for the other.
  // The box is a child of the animations layer and is found by its name, which must be the same in
  // findChild() and addChild(). The first call creates it.
  WinAnimations& animations = *room.part<WinAnimations>();
  if (Node* box = animations.findChild("LotteryBox")) return dynamic_cast<LotteryBox&>(*box);
  auto& box = animations.addChild(make<LotteryBox>(), 0, "LotteryBox");
  box.setPosition(FieldView::kMiddle + Vec2{0, 220});
  return box;
}

const bool animationTests = FishTestLayer::addTests({
    {"一等奖弹板",
     [](Room& room) {
       showJackpotPrize(room, {.seatNumber = ownSeat(room).seatNumber,
                               .grade = JackpotResult::First,
                               .coins = 100'000'000,
                               .poolShareBasisPoints = 2500});
     }},
    {"二三等奖",
     [](Room& room) {
       // The slot removes itself after this time. Each tap creates a new one, so taps in quick
       // succession leave several slots on top of each other.
       constexpr double kVisibleSeconds = 9;
       auto& slot = room.part<WinAnimations>()->addChild(make<JackpotSlot>(room));
       slot.setPosition(FieldView::kMiddle + Vec2{0, 205});
       slot.setPool(123'456'789);
       slot.addResult({.seatNumber = ownSeat(room).seatNumber,
                       .grade = JackpotResult::Third,
                       .coins = 1'000'000});
       slot.runAction(sequence(wait(kVisibleSeconds), removeSelf()));
     }},
    {"奖励弹板",
     [](Room& room) {
       // Only the shown level is one higher; the seat record keeps its level, so a second tap
       // shows the same number.
       room.part<WinAnimations>()->showLevelUp({room, ownSeat(room), sampleItems()},
                                               ownSeat(room).playerLevel + 1);
     }},
    {"解锁炮台",
     [](Room& room) {
       room.part<WinAnimations>()->showCannonGift({room, ownSeat(room), sampleItems()}, [] {});
     }},
    {"悬赏任务",
     [](Room& room) {
       WinAnimations& animations = *room.part<WinAnimations>();
       // No bounty needs to be running: an empty node is added just to be handed over.
       animations.endBounty(animations.addChild(make<Node>()), ownSeat(room).seatNumber,
                            sampleItems());
     }},
    {"十倍鱼王",
     [](Room& room) {
       const FishKind& king = *tables().fish.getRecordByName("dalongxiawang");
       // A multiplier of 10 is above the limit for a big win, so this shows ten leaping copies and
       // the congratulation in the middle, not the plate over the gun.
       showKingWin(room, FieldView::kMiddle, {king, 10, 9'876'543'210, ownSeat(room).seatNumber});
     }},
    {"捕获boss奖励", [](Room& room) { showBossWin(room, 15'000, 0); }},
    {"卡牌动画", [](Room& room) { showFlyingLotteryCard(room, FieldView::kMiddle); }},
    {"雷神垂爆炸",
     [](Room& room) {
       // Two chains start in the middle, one to each corner on the right of the 1280 by 720 field.
       for (const Vec2 corner : {Vec2{1280, 0}, Vec2{1280, 720}})
         showLightningChain(*room.part<WinAnimations>(), {FieldView::kMiddle, corner});
     }},
    {"测试动画2", [](Room& room) { lotteryBox(room).pushCard({28, 31, 29}); }},
    {"测试动画3",
     [](Room& room) {
       LotteryBox& box = lotteryBox(room);
       box.pullDownTopCard();
       box.performWithDelay([&box] { box.recycleTopCard(); }, 1);
     }},
});

}  // namespace

bool FishTestLayer::addTests(std::initializer_list<Test> tests) {
  // Appends, so the buttons keep the order of the calls. The result is always true and only lets a
  // caller initialize a constant with the call.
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
  Value buttonTexts = Value::list();
  // The grid gets only the texts as its data. A tap finds its test again by the text.
  for (const Test& test : allTests()) buttonTexts.push(test.buttonText);
  fillGrid("ListView_tests", "Panel_test", buttonTexts, [this](Row row, const Value& buttonText) {
    row.setText("Button_test", buttonText);
    // The text is captured by value, because the reference passed for the row need not last until
    // the tap.
    row.click("Button_test", [this, buttonText] {
      setShown("Panel_tests", false);  // so that the result is visible
      // Runs each test with this text, so two tests with the same text would both start from
      // either button. Texts should be unique.
      for (const Test& test : allTests())
        if (test.buttonText == buttonText.toText()) test.run(room_);
    });
  });
}

// Adds a fish with the entered kind and path, without a server.
void FishTestLayer::addFish() {
  // An empty field gives the fallback: kind 1 and path 0.
  const auto enteredNumber = [this](const char* fieldName, int fallback) {
    const std::string& text = part<TextField>(fieldName).getText();
    return text.empty() ? fallback : int(toNumber(text));
  };
  // The ids count down from -1, so test fish differ from each other and can't collide with a
  // positive id.
  NewFish newFish{.id = -++addedFishCount_,
                  .kind = tables().fish.getRecordById(enteredNumber("TextField_fish", 1)),
                  .path = &tables().fishPaths.getPath(enteredNumber("TextField_path", 0)),
                  .startsAt = room_.clock.now()};
  // An unknown kind adds no fish. Its id is used up all the same, which leaves a harmless gap.
  if (newFish.kind) room_.part<FishField>()->add(std::move(newFish));
}
