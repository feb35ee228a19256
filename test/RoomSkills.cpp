// Props and energy skills: what each does for every seat, and what a tap on its button does.
#include "engine/ui/Progress.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/room/SkillEnergy.h"
#include "module/kelpora/script/utils/KelporaUserDefault.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"
#include "module/kelpora/script/weapons/SkillBar.h"
#include "module/kelpora/script/weapons/SkillButton.h"
#include "module/kelpora/script/wins/Coins.h"
#include "module/kelpora/script/wins/Plates.h"
#include "test/RoomFixture.h"
#include "test/RoomVisitFixture.h"

namespace {

using namespace KelporaDef;

class RoomSkills : public RoomFixture {
 protected:
  // Messages carry the room's time in milliseconds, while the clock counts seconds.
  static int64_t millis(const Room& room) { return int64_t(room.clock.now() * 1000); }
  // Each fish gets a message of its own. Coordinates are sent in hundredths, so fish 1 starts at
  // (500, 360) and fish 2 is 100 further right. The half second afterwards lets them enter the
  // field before a test uses them.
  void addFish(const Room& room, std::initializer_list<int> ids) {
    for (const int id : ids)
      sendToRooms("kvor_create_fish", {{"fishId", Value::list({id})},
                                       {"kindId", Value::list({21})},
                                       {"aiId", Value::list({0})},
                                       {"x", Value::list({40'000 + 10'000 * id})},
                                       {"y", Value::list({36'000})},
                                       {"activedTime", Value::list({millis(room)})}});
    step(30, 1 / 60.);
  }
};

// Each prop, used by the player and by his neighbour. It continues while the game is in the
// background.
TEST_F(RoomSkills, PropRunsForItsUser) {
  Room& room = openRoomFromSeat(3, 2);  // sees the room upside down
  // Props that shoot are kept as the seat's running prop; for the others runningPropId stays 0.
  // Props that summon have a message of their own.
  const struct {
    int prop;
    bool shoots, summons;
  } kCases[] = {{Prop_Lock, true, false},
                {Prop_Frozen, false, false},
                {Prop_Violent, true, false},
                {Prop_Summon, false, true},
                {Prop_Captain, false, true}};
  for (const int user : {3, 2})
    for (const auto& [prop, shoots, summons] : kCases) {
      SCOPED_TRACE(std::to_string(user) + " uses " + std::to_string(prop));
      SeatRecord& seat = *room.seat(user);
      SkillButton* button = room.part<SkillBar>()->button(prop);
      ASSERT_TRUE(button);
      // The ring on the button shows the countdown. It is above 0 only while the button counts.
      const auto isRunning = [&] {
        const Node* ring = button->getChildren()[0]->findChild("Radial_left");
        return dynamic_cast<const Progress&>(*ring).getPercent() > 0;
      };
      // The start lies in the past by the given number of milliseconds, as if the message had been
      // delayed. What is left of the 2 s is therefore 2000 - since.
      const auto use = [&](int64_t since, int remaining) {
        sendToRooms(summons ? "kvor_user_prop_summon" : "kvor_user_prop",
                    {{"seat", user},
                     {"propType", prop},
                     {"startTime", millis(room) - since},
                     {"activedTime", millis(room) + 1000},
                     {"lifeTime", 2000},
                     {"cdTime", 2000},
                     {"goodsType", prop},
                     {"goodsCnt", remaining}});
      };
      use(500, 7);
      EXPECT_EQ(seat.itemCount(prop), 7);
      EXPECT_EQ(seat.runningPropId, shoots ? prop : 0);
      // The buttons belong to the player, so the prop of a neighbour must not start a countdown on
      // them.
      EXPECT_EQ(isRunning(), seat.isSelf);
      if (seat.isSelf) director().enterBackground();
      // 130 frames are about 2.2 s, more than the 1.5 s that are left. So the prop must end
      // although the game was in the background for that time.
      step(130, 1 / 60.);
      director().enterForeground();
      step();
      EXPECT_EQ(seat.runningPropId, 0);
      EXPECT_FALSE(isRunning());
      if (summons) continue;
      // It began 2.5 s ago and lasted 2 s. The message is out of date as a whole, so its count of
      // 3 must not replace the 7 either.
      use(2500, 3);
      EXPECT_EQ(seat.itemCount(prop), 7) << "A prop that has already ended must change nothing.";
    }
}

TEST_F(RoomSkills, PropNameDoesNotCoverWinPlate) {
  // With a fixed width of 1280, only 576 of the 720 design units are visible in height.
  director().setFrameSize({1280, 576});  // little space above the gun
  director().setDesignResolution({1280, 720}, FitPolicy::FixedWidth);
  Room& room = openRoomFromSeat(0);
  const Coins& coins = *room.part<Coins>();
  const auto use = [&] {
    sendToRooms("kvor_user_prop", {{"seat", 0},
                                   {"propType", int(Prop_Frozen)},
                                   {"startTime", millis(room)},
                                   {"lifeTime", 9000},
                                   {"cdTime", 9000}});
  };
  use();
  showWinPlate(room, 0, "big 39", 500);
  ASSERT_EQ(coins.getChildren().size(), 1u)
      << "The plate of a win must replace the name of the prop.";
  // The second use comes while the plate is shown. Now both must stay, the plate as the first
  // child and the name as the second, with enough distance between them.
  use();
  ASSERT_EQ(coins.getChildren().size(), 2u);
  const Vec2 plate = coins.getChildren()[0]->getPosition(),
             name = coins.getChildren()[1]->getPosition();
  EXPECT_GT(plate.distance(name), 200);
}

TEST_F(RoomSkills, LockReleasesFishThatSwimAway) {
  Room& room = openRoomFromSeat(2);
  addFish(room, {1, 2});
  const FishField& field = *room.part<FishField>();
  const int lock = Prop_Lock;
  // This was the last one, as goodsCnt is 0. The lock must go on for its whole life time anyway.
  sendToRooms("kvor_user_prop", {{"seat", 2},
                                 {"propType", lock},
                                 {"startTime", millis(room)},
                                 {"lifeTime", 9000},
                                 {"goodsType", lock},
                                 {"goodsCnt", 0}});
  step(2, 1 / 60.);
  // Which of the two fish is locked first doesn't matter here. As their ids are 1 and 2, 3 -
  // locked is the other one.
  const int locked = field.find(1)->isLockedOn ? 1 : 2;
  // A fish may be a little outside and still be locked: 40 beyond the right edge at 1280 is
  // accepted, 50 is not. The lock then goes to the other fish, which is still inside. The order of
  // the rows matters, since the second one ends the lock on this fish.
  const struct {
    float beyond;
    bool keeps;
  } kCases[] = {{40, true}, {50, false}};
  for (const auto& [beyond, keeps] : kCases) {
    field.find(locked)->moveTo({FieldView::kFieldSize.width + beyond, 300});
    step(2, 1 / 60.);
    EXPECT_EQ(field.find(locked)->isLockedOn, keeps) << beyond;
    EXPECT_EQ(field.find(3 - locked)->isLockedOn, !keeps) << beyond;
  }
}

TEST_F(RoomSkills, CrossHairIsLargeOnlyWhenLockBegins) {
  Room& room = openRoomFromSeat(0);
  addFish(room, {1, 2});
  // The largest sprite decides, so one cross-hair that is still growing or shrinking is enough to
  // be noticed.
  const auto crossHairScale = [&room] {  // 0 if nothing is locked
    float scale = 0;
    for (const auto& sprite : Parts(room).part("LockLines").getChildren())
      scale = std::max(scale, sprite->getScale());
    return scale;
  };
  sendToRooms(
      "kvor_user_prop",
      {{"seat", 0}, {"propType", int(Prop_Lock)}, {"startTime", millis(room)}, {"lifeTime", 1500}});
  step(3, 1 / 60.);
  EXPECT_GT(crossHairScale(), 8);
  // After 43 frames the cross-hair has shrunk to its normal size, and the lock of 1.5 s, or 90
  // frames, still runs.
  step(40, 1 / 60.);
  EXPECT_EQ(crossHairScale(), 1);
  // These frames pass the end of the lock at frame 90. Each is checked on its own, because a
  // cross-hair that starts large again would be missed if only the last frame were looked at.
  for (int frame = 0; frame < 60; ++frame) {
    step(1, 1 / 60.);
    ASSERT_LE(crossHairScale(), 1) << frame;
  }
  EXPECT_EQ(crossHairScale(), 0) << "The lock must have ended.";
}

// The hook pulls the fish to the point that the server names. The lightning ends even if its fish
// is gone.
TEST_F(RoomSkills, EnergySkillStopsAimingWhenDone) {
  Room& room = openRoomFromSeat(2);
  HeldWeapons& hand = *room.part<HeldWeapons>();
  room.roomData.skillEnergy->points = 300;
  addFish(room, {1, 2});
  // The player aims first, then the server's answer arrives. Every message contains the data of
  // both skills, and energySkillType decides which is used. The aim is set even if another seat
  // uses the skill, so that a test can see whether it is left alone.
  const auto use = [&](int seat, int skill, int64_t fish) {
    hand.startAiming({.kind = skill == ESkill_ID_Hook ? HeldWeapons::AimKind::Hook
                                                      : HeldWeapons::AimKind::Lightning,
                      .onTouch = [](Vec2) { return true; }});
    const Value caught{{"grapFishId", fish},
                       {"destinationX", 50'000},
                       {"destinationY", 50'000},
                       {"runTime", 1000}};
    sendToRooms("kvor_use_energy_skill_success",
                {{"seat", seat},
                 {"energySkillType", skill},
                 {"costEnergy", 100},
                 {"costFishCoin", skill == ESkill_ID_Hook ? 0 : 1000},
                 {"cdTime", 1000},
                 {"startTime", millis(room)},
                 {"energySkillHook", {{"grapFishInfo", Value::list({caught})}, {"dizzniss", 5000}}},
                 {"energyChainLighting",
                  {{"bulletId", Value::list({9})},
                   {"speed", Value::list({90'000})},
                   {"lockFishId", Value::list({fish})}}}});
  };
  use(2, ESkill_ID_Hook, 1);
  EXPECT_EQ(hand.aimKind(), HeldWeapons::AimKind::Hook)
      << "The hook must stay selected until the fish has arrived.";
  step(240, 1 / 60.);
  EXPECT_EQ(hand.aimKind(), HeldWeapons::AimKind::Nothing);
  // The server names the point (500, 500) in hundredths. Seat 2 sees the room upside down, so y
  // becomes 720 - 500 = 220.
  EXPECT_EQ(room.part<FishField>()->find(1)->getPosition(), Vec2(500, 220));
  EXPECT_EQ(room.roomData.skillEnergy->points, 200);

  // Without a target there is no hit that could end the aiming, so the skill must do it by itself.
  // Its 1000 coins are still paid.
  use(2, ESkill_ID_ChainLighting, 99);  // this fish has left meanwhile
  step(2, 1 / 60.);
  EXPECT_EQ(hand.aimKind(), HeldWeapons::AimKind::Nothing);
  EXPECT_EQ(room.ownSeat()->purse().amount(), kStartGold - 1000);

  use(1, ESkill_ID_Hook, 2);
  step(240, 1 / 60.);
  EXPECT_EQ(hand.aimKind(), HeldWeapons::AimKind::Hook)
      << "The hook of another player must not change this.";
  // Of 300 points the player's own hook and lightning took 100 each. The hook of seat 1 must cost
  // him nothing.
  EXPECT_EQ(room.roomData.skillEnergy->points, 100);

  hand.startAiming({.kind = HeldWeapons::AimKind::Torpedo});
  // This reports the hit of the player's own lightning. It may end only the aiming of that skill,
  // not whatever is selected when it arrives.
  sendToRooms("kvor_chain_lighting_bullet_bomb", {{"seat", 2}, {"fishId", Value::list({1})}});
  step(120, 1 / 60.);
  EXPECT_EQ(hand.aimKind(), HeldWeapons::AimKind::Torpedo)
      << "The player has selected the torpedo meanwhile.";
}

class SkillTaps : public RoomVisitFixture {
 protected:
  // The number of guests is set first, because the base set-up may already use it. HallFixture is
  // called by name, which skips any SetUp between it and this class, so entering the zone has to
  // be done here.
  void SetUp() override {
    testServers->game.playerFacts.set("guests", 0);
    HallFixture::SetUp();
    enterZone(1);
    runFor(0.5);
  }
};

TEST_F(SkillTaps, TapSendsOneRequestIfItCanBePaid) {
  const struct {
    const char* description;
    int prop;
    int64_t props, diamonds, vip, gold;
    bool warns;
    const char* sees;  // "" if the request is sent
  } kCases[] = {
      {"one is left", Prop_Lock, 1, 0, 0, 20'000, true, ""},
      {"paid in diamonds", Prop_Frozen, 0, 5, 0, 20'000, false, ""},
      {"asks before", Prop_Frozen, 0, 5, 0, 20'000, true, "nofreeskillwarning"},
      {"too few", Prop_Frozen, 0, 1, 0, 20'000, true, "lackofdiamond"},
      {"no coins to shoot with", Prop_Lock, 1, 0, 0, 5, true, "金币不足"},
      {"no VIP", Prop_Violent, 0, 50, 0, 20'000, true, "会员1解锁消耗钻石使用狂暴道具功能"},
      {"a VIP", Prop_Violent, 0, 50, 1, 20'000, false, ""},
  };
  Room& room = *Room::current();
  for (const auto& row : kCases) {
    SCOPED_TRACE(row.description);
    SeatRecord& own = *room.ownSeat();
    // All rows share one room, so what the previous row left has to be undone: the running prop
    // here, and the countdown of the button below.
    own.runningPropId = 0;
    KelporaUserDefault::asksBeforeDiamondPayment.set(row.warns);
    for (const auto& [item, count] :
         {std::pair{row.prop, row.props}, {Grow::DIAMOND, row.diamonds}, {Grow::VIP, row.vip}}) {
      data().player.setGrow(item, count);
      // The server's stock has to agree with the client's, since its answer sets the count after a
      // use.
      serverInventory()[item] = count;
    }
    room.setGold(own, row.gold);
    SkillButton& button = *room.part<SkillBar>()->button(row.prop);
    button.startCountdown(0, 1);
    const int previousRequests = requestCount("kvor_user_prop");
    tap(button);
    if (!*row.sees) tap(button);  // a second tap would close a popup
    runFor(0.3);
    // Rows in which a request is expected add exactly one, though the button was tapped twice. The
    // others add none.
    EXPECT_EQ(requestCount("kvor_user_prop"), previousRequests + !*row.sees);
    if (!*row.sees) {
      // If the prop was paid in diamonds there was none to take, so the count stays at 0 instead
      // of going to -1.
      EXPECT_EQ(own.itemCount(row.prop), std::max<int64_t>(row.props - 1, 0));
      continue;
    }
    // Some rows name a node of a popup, others the text of a tip, so both are tried. The popup
    // comes first, as waiting for a tip takes time.
    EXPECT_TRUE(findVisible(row.sees) || waitForTip(row.sees)) << visibleTree();
    closeWindows();
    runFor(0.1);
  }
}

TEST_F(SkillTaps, ConfirmedPropIsUsedOnce) {
  data().player.setGrow(Prop_Frozen, 0);
  data().player.setGrow(Grow::DIAMOND, 50);
  KelporaUserDefault::asksBeforeDiamondPayment.set(true);
  SkillButton& button = *Room::current()->part<SkillBar>()->button(Prop_Frozen);
  tap(button);
  // The order matters: confirming closes the question, so the box has to be ticked before. The
  // short wait gives each part time to appear.
  for (const char* part : {"CheckBox_never", "Button_confirm"}) {
    runFor(0.1);
    const Node* node = findVisible(part);
    ASSERT_TRUE(node) << part;
    tap(*node);
  }
  // The game no longer asks now, so no popup stands in the way of this tap. Only the use that is
  // already under way can prevent a second request.
  tap(button);
  runFor(0.3);
  EXPECT_EQ(requestCount("kvor_user_prop"), 1);
}

// With auto-fire, the energy rises many times a second.
TEST_F(SkillTaps, ShotsDoNotReplaceSkillButtons) {
  Room& room = *Room::current();
  data().player.setGrow(Grow::KELPORA_GROW_GUNMAX, 1000);
  room.roomData.skillEnergy->coinsPerPoint = 1;
  room.roomData.skillEnergy->points = 100;
  runFor(0.1);
  press("Button_energy");
  runFor(0.5);
  // The reference keeps the old node alive. Otherwise a new slot could get the same address, and
  // the comparison below would not notice the replacement.
  const Ref<Node> slot(findVisible("Panel_slot"));
  ASSERT_TRUE(slot);
  // One more point changes what the player can afford in nothing, so the existing buttons must be
  // kept. A button that is replaced between press and release would lose the tap.
  room.roomData.skillEnergy->points = 101;
  runFor(0.1);
  EXPECT_EQ(findVisible("Panel_slot"), slot.get());
}

class Lightning : public SkillTaps {
 protected:
  // Fires at a fish and returns its id.
  int64_t shoot() {
    Room& room = *Room::current();
    const auto& fish = room.part<FishField>()->allFish();
    EXPECT_TRUE(waitUntil([&] { return fish.size() > 5; }, 10));
    const int64_t first = fish.begin()->first;
    // The message goes straight to the room, so no energy or aiming is needed first. It targets
    // the fish with the id that comes first in the field.
    room.handleMsg({.name = "kvor_use_energy_skill_success",
                    .data = {{"seat", room.ownSeat()->seatNumber},
                             {"energySkillType", int(ESkill_ID_ChainLighting)},
                             {"energyChainLighting",
                              {{"bulletId", Value::list({9})},
                               {"speed", Value::list({90'000})},
                               {"lockFishId", Value::list({first})}}}}});
    return first;
  }
  bool hits() {
    // The client reports the hit by this request. The lightning needs time to fly, hence up to 20
    // s.
    return waitUntil([&] { return requestCount("kvor_chain_lighting_bullet_bomb") == 1; }, 20);
  }
};

TEST_F(Lightning, HitsAnotherFishIfItsOwnIsCaught) {
  const int64_t fish = shoot();
  // The fish leaves the field before the lightning reaches it, so a new target has to be found
  // during the flight.
  Room::current()->part<FishField>()->remove(fish)->die();
  EXPECT_TRUE(hits());
}

TEST_F(Lightning, HitsAfterReconnection) {
  shoot();
  testServers->game.stop();
  // The client has to notice the loss first. If the server were back earlier, the test might run
  // without any reconnection.
  ASSERT_TRUE(waitUntil([] { return !keepAlive().isLogin(); }));
  testServers->game.start();
  EXPECT_TRUE(hits());
}

// These items are valuable and are used immediately. So a quick second tap must not use another
// one.
TEST_F(SkillTaps, DoubleTapUsesOneTreasure) {
  const int item = Grow::Nine_Thunder_Jade;
  data().player.setGrow(item, 5);
  serverInventory()[item] = 5;
  press("Button_shell");
  runFor(0.5);
  // No time passes between the two presses, so the second comes before the server can have
  // answered the first. The button must refuse it without waiting for the new count.
  press("Button_shell_7");
  press("Button_shell_7");
  runFor(1);
  EXPECT_EQ(data().player.count(item), 4);
}

}  // namespace
