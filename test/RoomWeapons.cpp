// Special weapons, as each seat sees them. Whatever interrupts them, the gun has to be a normal one
// in the end, and all coins have to be displayed.
#include "engine/walk/Visible.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/guns/Trigger.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"
#include "module/kelpora/script/weapons/SuperWeapon.h"
#include "module/kelpora/script/weapons/Torpedo.h"
#include "module/kelpora/script/weapons/Tray.h"
#include "module/kelpora/script/wins/Coins.h"
#include "test/CatchFixture.h"
#include "test/RoomVisitFixture.h"

namespace {

using Weapon = SeatRecord::Weapon;

// Plays the server's messages about drills, sky guns, super weapons and torpedoes to rooms, and
// checks the weapon in each seat's hand, the nodes on the screen and the coins displayed. The
// fixture keeps the server's total for each seat; a step that wins raises it first and then sends
// it, so displayed and true gold can be compared once the animations are over. The tests of
// OwnWeapons turn this round: they visit a room of the test servers and count the requests that
// the client sends.
class RoomWeapons : public CatchFixture {
 protected:
  // One message of a weapon's course. The record leaves out the seat and the total, which
  // sendSteps fills in, so that one table serves several seats.
  struct Step {
    const char* message;
    Value record;
    int64_t win = 0;  // added to the server's total by this step
    double delay = 0;
  };

  // Sends the first count steps only, which leaves the weapon in the middle of its course. The
  // total is raised before the record is filled, so the gold in a message already includes its own
  // win; a step without a win carries no gold. The record is copied, and the table stays as it
  // was.
  void sendSteps(const std::vector<Step>& steps, size_t count, int seat) {
    for (size_t i = 0; i < count; ++i) {
      const Step& step = steps[i];
      Value record = step.record;
      record.set("seat", seat);
      serverGoldBySeat_[size_t(seat)] += step.win;
      if (step.win) record.set("gold", serverGold(seat));
      sendToRooms(step.message, record);
      runFor(step.delay);
    }
  }

  std::vector<Room*> rooms_;

  // Holds for any seat of a room, once enough time has passed for the weapon to end by itself.
  void expectAllDone(Room& room, int seat) {
    EXPECT_FALSE(room.seat(seat)->specialWeapon);
    EXPECT_EQ(displayedGold(room, seat), serverGold(seat)) << "No coins may stay hidden.";
    EXPECT_TRUE(room.part<HeldWeapons>()->getChildren().empty());
    EXPECT_FALSE(room.part<HeldWeapons>()->blocksProps());
    const FishField& field = *room.part<FishField>();
    size_t fish = 0;
    // A fish taken out of the field's list can still hang in the scene. Counting the nodes and
    // comparing them with the list finds such leftovers.
    for (const auto& child : field.getChildren())
      fish += dynamic_cast<const Fish*>(child.get()) != nullptr;
    EXPECT_EQ(fish, field.allFish().size()) << "No fish may be left in an animation.";
  }
};

const Value kFish = Value::list({2, 3});

TEST_F(RoomWeapons, EachEndsWhateverInterruptsIt) {
  const struct {
    const char* description;
    std::vector<Step> steps;
    // The sky gun needs more than the usual limit, as it may wait long for its shot.
    double maxSeconds = 75;  // seconds until it ends without a message from the server
  } weapons[] = {
      {"drill",
       {{"fish_drill_info", {{"dead", true}, {"drillId", 1}, {"residueTime", 3000}}, 0, 2},
        {"fish_drill_shoot", {{"drillId", 1}, {"angle", -60}}, 0, 1},
        {"fish_drill_crash", {{"drillId", 1}, {"fishId", 4}, {"drillMulti", 10}}, 20, 0.5},
        {"fish_drill_begin_bomb", {{"drillId", 1}}, 0, 0.5},
        {"fish_drill_bomb",
         {{"drillId", 1}, {"fishIds", kFish}, {"drillMulti", 10}, {"drillGold", 60}},
         40,
         0.5}}},
      {"sky gun",
       {{"fish_starry_sky_sync", {{"starrySkyId", 7}, {"residueTime", 3000}}, 0, 1},
        {"fish_starry_sky_shoot",
         {{"failId", 0},
          {"starrySkyId", 7},
          {"bulletLevel", 10},
          {"starrySkyMulti", 50},
          {"x", 64000},
          {"y", 60000},
          {"fishId", kFish}},
         500,
         1}},
       305},
      {"super weapon",
       {{"fish_super_weapons_use",
         {{"weaponId", 8}, {"superWeaponsType", Grow::Super_Weapons_S}, {"angle", -60}},
         0,
         1},
        {"fish_super_weapons_crash",
         {{"fishIds", Value::list({4})}, {"fishGolds", Value::list({20})}},
         0,
         0.5},
        {"fish_super_weapons_start_fly",
         {{"weaponId", 8},
          {"flyTime", 800},
          {"randomPointX", Value::list({200, 900})},
          {"randomPointY", Value::list({300})}},
         0,
         0.5},
        {"fish_super_weapons_bomb",
         {{"weaponId", 8},
          {"fishIds", kFish},
          {"fishGolds", Value::list({20, 20})},
          {"sumAddGold", 60}},
         60,
         0.5}}},
      {"torpedo",
       {{"fish_use_torpedo",
         {{"torpedoTypeId", Grow::TORPEDO_GOLD_ID},
          {"goldFishId", 2},
          {"torpedoId", 9},
          {"x", 64000},
          {"y", 36000},
          {"animTime", 1000}},
         0,
         1.1},
        {"fish_torpedo_bomb", {{"fishIds", kFish}, {"torpedoGold", 900}}, 900, 0.5}}},
      {"golden egg",
       {{"fish_egg_catch", {{"dead", true}, {"eggId", 1}, {"residueTime", 3000}}, 0, 2}}},
  };
  // Each takes the seat that holds the weapon, though a return to the room concerns all seats at
  // once.
  const std::pair<const char*, std::function<void(int seat)>> interruptions[] = {
      {"nothing", [](int) {}},
      {"a return to the room",
       [this](int) {
         for (const auto& room : rooms_) {
           room->clearAndAwaitState();
           room->startAtServerTime(100);
         }
       }},
      {"a new record",
       [this](int seat) {
         // The gold includes the wins of the steps already sent, so coins still in flight must not
         // be added on top of it.
         const Value player{{"seat", seat}, {"gold", serverGold(seat)}, {"cannonLevel", 10}};
         sendToRooms("kvor_player_info", {{"players", Value::list({player})}});
       }},
  };
  // Seat 0 is the player's own in the first room and a stranger's in the second; seat 1 is a
  // stranger's in both. Thus each weapon is seen from both sides.
  for (const int ownSeat : {0, 2}) rooms_.emplace_back(&openRoomFromSeat(ownSeat));
  for (const auto& weapon : weapons)
    for (const auto& [description, interrupt] : interruptions)
      for (size_t count = 1; count <= weapon.steps.size(); ++count)
        for (const int seat : {0, 1}) {
          SCOPED_TRACE(std::string(weapon.description) + ", then " + description + " after step " +
                       std::to_string(count) + ", seat " + std::to_string(seat));
          for (const auto& room : rooms_) room->startAtServerTime(100);
          // The steps name the fish 2, 3 and 4, so these have to swim before the first message
          // arrives.
          addSwimmingFish({56, 1, 1, 1, 1});
          sendSteps(weapon.steps, count, seat);
          interrupt(seat);
          // Long frames get through the waiting quickly. The steps themselves need the short ones,
          // which are restored before the next run.
          frameSeconds = 1;
          runFor(weapon.maxSeconds);
          frameSeconds = 1 / 20.;
          for (const auto& room : rooms_) expectAllDone(*room, seat);
        }
}

TEST_F(RoomWeapons, OnlyOneIsActiveAtATime) {
  Room& room = openRoomFromSeat(0);
  HeldWeapons& hand = *room.part<HeldWeapons>();
  const SeatRecord& own = *room.ownSeat();
  // Compares the weapon in hand, what is being aimed, and whether props are blocked. Props have to
  // be blocked exactly as long as there is a weapon.
  const auto holds = [&](Weapon::Kind kind,
                         HeldWeapons::AimKind aimed = HeldWeapons::AimKind::Nothing) {
    return own.specialWeapon.kind == kind && hand.aimKind() == aimed &&
           hand.blocksProps() == bool(kind);
  };
  const auto choose = [&] { aimSuperWeapon(room, Grow::Super_Weapons_C); };
  const Value drill{{"seat", 0}, {"drillId", 5}, {"residueTime", 9000}};
  const Value beam{{"seat", 0}, {"weaponId", 3}, {"superWeaponsType", Grow::Super_Weapons_C}};

  choose();
  EXPECT_TRUE(holds(Weapon::SuperWeapon, HeldWeapons::AimKind::SuperWeapon));
  EXPECT_TRUE(hand.warnIfAiming());
  sendToRooms("fish_starry_sky_sync", {{"seat", 0}, {"starrySkyId", 7}, {"residueTime", 9000}});
  EXPECT_TRUE(holds(Weapon::SkyGun)) << "A weapon that was only selected must be put away.";
  // The sky gun isn't lost by this: it waits behind the drill and comes back when the drill is
  // refused below.
  sendToRooms("fish_drill_info", drill);
  EXPECT_TRUE(holds(Weapon::Drill))
      << "The drill comes first, as it has less time than the sky gun.";
  EXPECT_TRUE(findVisible("DrillFire"));
  sendToRooms("fish_drill_shoot_fail", {{"failId", 1}});
  EXPECT_TRUE(holds(Weapon::SkyGun));
  EXPECT_FALSE(findVisible("DrillFire"));
  sendToRooms("fish_starry_sky_shoot", {{"failId", 1}, {"seat", 0}});
  EXPECT_TRUE(holds(Weapon::SkyGun)) << "After a refusal, the player must be able to try again.";
  sendToRooms("fish_starry_sky_shoot", {{"failId", 0}, {"seat", 0}, {"starrySkyId", 7}});
  // An accepted shot keeps the gun in hand until its animation is over.
  runFor(3.2);
  EXPECT_TRUE(holds(Weapon::None));

  choose();
  hand.stopAiming();
  EXPECT_TRUE(holds(Weapon::None)) << "The player has cancelled.";
  choose();
  sendToRooms("fish_super_weapons_use_fail", {{"failId", 2}});
  EXPECT_TRUE(holds(Weapon::None)) << "The server has refused.";
  choose();
  sendToRooms("fish_super_weapons_use", beam);
  EXPECT_TRUE(holds(Weapon::SuperWeapon)) << "The weapon has been fired and can be steered.";
  // The same refusal that ended the aiming above has no effect once the weapon is fired.
  sendToRooms("fish_super_weapons_use_fail", {{"failId", 6}});
  // A fired weapon isn't displaced, not even by the drill, which waits until the explosion has
  // freed the hand.
  sendToRooms("fish_drill_info", drill);
  EXPECT_TRUE(holds(Weapon::SuperWeapon));
  sendToRooms("fish_super_weapons_bomb", beam);
  EXPECT_TRUE(holds(Weapon::Drill));
}

// The weapon has expired on the server, which doesn't reply to its shot.
TEST_F(RoomWeapons, ExpiredSkyGunIsSoonRemoved) {
  const Room& room = openRoomFromSeat(0);
  sendToRooms("fish_starry_sky_sync", {{"seat", 0}, {"starrySkyId", 7}, {"residueTime", 9000}});
  // The finger stays down for longer than the gun survives after its shot, which shows that aiming
  // isn't limited by that time.
  director().touchDown(0, {640, 300});
  runFor(15);
  EXPECT_TRUE(room.ownSeat()->specialWeapon) << "The player is still aiming.";
  // Lifting the finger fires. From here on the client waits for an answer, and the second touch
  // must not keep the gun alive.
  director().touchUp(0, {640, 300});
  runFor(1);
  director().touchDown(0, {640, 300});
  runFor(10);
  EXPECT_FALSE(room.ownSeat()->specialWeapon);
}

TEST_F(RoomWeapons, WeaponsOfLeavingPlayersAreRemoved) {
  Room& room = openRoomFromSeat(0);
  const std::pair<const char*, Value> weapons[] = {
      {"fish_super_weapons_use",
       {{"weaponId", 8}, {"superWeaponsType", Grow::Super_Weapons_C}, {"angle", -60}}},
      {"fish_drill_shoot", {{"drillId", 1}, {"angle", -60}}},
      {"fish_starry_sky_sync", {{"starrySkyId", 7}, {"residueTime", 9000}}}};
  // Counted up before use, so the weapons belong to seats 1, 2 and 3, none of them the player's
  // own.
  int seat = 0;
  // Taken as a copy, because the seat is written into the record.
  for (auto [message, record] : weapons) {
    record.set("seat", ++seat);
    sendToRooms(message, record);
    runFor(0.2);
    EXPECT_FALSE(room.part<HeldWeapons>()->getChildren().empty()) << message;
    room.roomData.removePlayerInfo(seat);
    room.playerLeft(seat);
    runFor(0.2);
    EXPECT_TRUE(room.part<HeldWeapons>()->getChildren().empty()) << message;
  }
  // The player's own seat is emptied too. Aiming had redirected his touches to the weapon, and
  // this must end with the seat.
  aimSuperWeapon(room, Grow::Super_Weapons_C);
  room.roomData.removePlayerInfo(0);
  room.playerLeft(0);
  EXPECT_FALSE(room.part<Trigger>()->touchOverride)
      << "After a lost connection, a touch must not fire the weapon.";
}

// The server still had one of the fish, but it has left here. It must not change the wins of the
// others.
TEST_F(RoomWeapons, EachFishOfAnExplosionHasItsWin) {
  Room& room = openRoomFromSeat(0);
  addSwimmingFish({1, 21});
  std::vector<int64_t> wins;
  room.fishCaught.connect(&room,
                          [&](const Room::CaughtFish& caught) { wins.push_back(caught.coins); });
  // Wins belong to fish by their place in the list: 700 for fish 99, which isn't here, then 20 and
  // 40. If the missing fish were skipped in one list only, fish 1 would get the 700.
  sendWin(760, "fish_super_weapons_bomb",
          {{"fishIds", Value::list({99, 1, 2})}, {"fishGolds", Value::list({700, 20, 40})}});
  EXPECT_EQ(wins, (std::vector<int64_t>{20, 40}));
}

TEST_F(RoomWeapons, DrillShowsItsWinAtTheEnd) {
  openRoomFromSeat(0);
  sendToRooms("fish_drill_shoot", {{"seat", 0}, {"drillId", 1}, {"angle", -60}});
  // Neither a crash nor the begin of the explosion was announced, and no fish are named. The win
  // has to be shown all the same.
  sendToRooms("fish_drill_bomb",
              {{"seat", 0}, {"drillId", 1}, {"drillMulti", 10}, {"drillGold", 800}});
  runFor(1.5);
  EXPECT_TRUE(findVisible("Plate"));
}

// The server's message about the explosion contains only the seat.
TEST_F(RoomWeapons, TorpedoesExplodeInTheirOrder) {
  Room& room = openRoomFromSeat(2);
  // The goals follow no order from left to right, so a blast at the wrong one is noticed.
  const Vec2 goals[] = {{300, 200}, {900, 500}, {600, 300}};
  int id = 0;
  for (const Vec2 goal : goals)
    sendToRooms("fish_use_torpedo", {{"seat", 1},
                                     {"torpedoTypeId", Grow::TORPEDO_GOLD_ID},
                                     {"torpedoId", ++id},
                                     {"x", goal.x * 100},
                                     {"y", goal.y * 100},
                                     {"animTime", 1000}});
  runFor(1.2);
  for (const Vec2 goal : goals) {
    // The torpedo that was fired first has to be the one that explodes.
    sendToRooms("fish_torpedo_bomb", {{"seat", 1}, {"gold", kStartGold}});
    runFor(0.1);
    // From seat 2 the field may be turned, so the goal is converted to this player's view first.
    // The blast's node sits 250 above it.
    const Vec2 blastPosition = room.fieldView.flipForOwnSeat(goal) + Vec2{0, 250};
    EXPECT_TRUE(std::ranges::any_of(room.part<Coins>()->getChildren(), [&](const auto& blast) {
      return blast->getPosition().distance(blastPosition) < 1;
    }));
  }
}

// A torpedo is worth more than a fish that another player is about to catch.
TEST_F(RoomWeapons, TorpedoIsRefusedForFishThatOthersHaveLocked) {
  Room& room = openRoomFromSeat(0);
  constexpr int kGoldFish = 26;
  addSwimmingFish({kGoldFish});
  aimTorpedo(room, Grow::TORPEDO_GOLD_ID);
  const auto isRefused = [&] {
    // Calls the handler that aiming has installed, as a touch on the fish would.
    room.part<Trigger>()->touchOverride(room.part<FishField>()->find(1)->getPosition());
    return visibleTree().find("已被其他玩家锁定") != std::string::npos;
  };
  sendToRooms("kvor_special_bullet_fire_create", {{"seat", 1},
                                                  {"gold", kStartGold},
                                                  {"bulletId", Value::list({1})},
                                                  {"isLock", true},
                                                  {"lockFishId", Value::list({1})}});
  EXPECT_FALSE(isRefused()) << "The lock of the other player has ended.";
  // The first touch was accepted and used up the aiming. A refusal gives it back, so the same fish
  // can be tried again.
  room.part<HeldWeapons>()->handleRefusal();
  // A lock counts only while the other seat's lock prop is running; the locked bullet alone was
  // not enough above.
  room.seat(1)->runningPropId = Grow::KELPORA_GROW_LOCK;
  EXPECT_TRUE(isRefused());
}

TEST_F(RoomWeapons, WorldBossCanBeHuntedAndKilled) {
  Room& room = openRoomFromSeat(0, 3);
  const FishField& field = *room.part<FishField>();
  // Sends a boss and tells whether the room has let it in. Outside a hunt the message must be
  // ignored.
  const auto appears = [&](int id) {
    sendToRooms("kvor_create_world_boss_fish",
                {{"fishId", id}, {"kindId", 86}, {"aiId", 1}, {"aiTime", 0}, {"hpProgress", 100}});
    runFor(0.1);
    return field.find(id) != nullptr;
  };
  EXPECT_FALSE(appears(1)) << "The hunt has not begun yet.";
  sendToRooms("kvor_world_boss_start", {{"residueTime", 90'000}, {"first", true}});
  EXPECT_TRUE(appears(1));
  EXPECT_FALSE(findVisible("LoadingBar_life")) << "The banner must come first.";
  runFor(4);
  EXPECT_TRUE(findVisible("LoadingBar_life"));
  const Vec2 previousPosition = field.find(1)->getPosition();
  // The life message also carries the time on the boss's path, and a large step in it moves the
  // boss.
  sendToRooms("kvor_world_boss_fish_hp", {{"fishId", 1}, {"hpProgress", 90}, {"aiTime", 7000}});
  runFor(0.1);
  EXPECT_GT(field.find(1)->getPosition().distance(previousPosition), 50)
      << "The boss must move to the server's position.";

  // Provides the fish 2 and 3 that the explosion takes along.
  addSwimmingFish({86, 1, 1});
  sendToRooms("kvor_world_boss_fish_hp", {{"fishId", 1}, {"hpProgress", 1}, {"aiTime", 0}});
  sendWin(300, "kvor_world_boss_scale", {{"fishId", 1}, {"scaleType", 3}, {"scaleGold", 300}});
  runFor(1.1);  // otherwise the last total would count as including the next win
  // This message brings the win but not the new total, so the total is raised by hand. Together
  // with the 300 before, 340 coins are still hidden.
  serverGoldBySeat_[0] += 40;
  sendToRooms("kvor_world_boss_bomb",
              {{"seat", 0}, {"bombGold", 40}, {"fishIds", Value::list({2, 3})}, {"bulletLv", 10}});
  EXPECT_EQ(displayedGold(room), serverGold() - 340)
      << "The coins must stay hidden until they land.";
  // Another seat has killed the boss. The life bar goes at once, while the player's own coins
  // still need their time to land.
  sendToRooms("kvor_world_boss_dead",
              {{"fishId", 1}, {"playerId", playerIdAtSeat(1)}, {"playerName", "海风"}});
  EXPECT_FALSE(findVisible("LoadingBar_life"));
  runFor(8);
  EXPECT_EQ(displayedGold(room), serverGold());
  EXPECT_FALSE(field.find(1));

  EXPECT_TRUE(appears(4));
  // The end of the hunt removes the boss and also closes the room to the next one.
  sendToRooms("kvor_world_boss_stop");
  EXPECT_FALSE(field.find(4)) << "The boss must flee.";
  EXPECT_FALSE(appears(5));
}

// --- Requests to the server ---

class OwnWeapons : public RoomVisitFixture {
 protected:
  void SetUp() override {
    testServers->game.playerFacts.set("guests", 0);
    HallFixture::SetUp();
    enterZone(11);  // this zone has no guide that covers the sea
    runFor(0.5);
  }
  // Hands the message straight to the room, past the connection. The test server knows nothing of
  // it, but still counts the requests that follow.
  static void sendToRoom(const std::string& name, const Value& record) {
    Room::current()->handleMsg({.name = name, .data = record});
  }
};

// The drill soon expires on the server, whatever other weapon the player uses.
TEST_F(OwnWeapons, WaitingDrillFiresInTime) {
  Room& room = *Room::current();
  const auto shots = requestCount("fish_drill_shoot");
  sendToRoom("fish_super_weapons_use", {{"seat", room.ownSeat()->seatNumber},
                                        {"weaponId", 8},
                                        {"superWeaponsType", Grow::Super_Weapons_C}});
  sendToRoom("fish_drill_info",
             {{"seat", room.ownSeat()->seatNumber}, {"drillId", 5}, {"residueTime", 3000}});
  // The drill has 3000 ms. At 2.8 s it must still wait, and at 3.2 s its shot must have been sent,
  // though the super weapon never left the hand.
  runFor(2.8);
  EXPECT_FALSE(findVisible("DrillFire"));
  EXPECT_EQ(requestCount("fish_drill_shoot"), shots);
  runFor(0.4);
  EXPECT_EQ(requestCount("fish_drill_shoot"), shots + 1);
  EXPECT_EQ(room.ownSeat()->specialWeapon.kind, Weapon::SuperWeapon);
}

// Only the client can report that the torpedo has landed.
TEST_F(OwnWeapons, TorpedoHitsIfItsFlightIsInterrupted) {
  // One torpedo for each of the five interruptions.
  serverInventory()[Grow::TORPEDO_GOLD_ID] = 5;
  serverInventory()[Grow::GOLDEN_CUDGEL_ID] = 1;
  const auto loseConnection = [&] {
    testServers->game.stop();
    runFor(12);
    testServers->game.start();
  };
  const auto goAway = [this] {
    director().enterBackground();
    runFor(3);
    director().onBackgroundTick();
    director().enterForeground();
  };
  const auto useAnother = [] {
    cmd("fish_use_torpedo", {{"torpedoTypeId", int(Grow::GOLDEN_CUDGEL_ID)}});
  };
  const auto changeRoom = [] { roomEntry().enter({Kelpora::kId, 12}); };
  int64_t reported = 0;
  // Leaving has to come last, as the next round would wait in vain for a room. The change of room
  // comes just before it, so that last torpedo is fired in zone 12.
  for (const std::function<void()>& interrupt : std::initializer_list<std::function<void()>>{
           goAway, useAnother, loseConnection, changeRoom, [] { roomEntry().leave(); }}) {
    // Asks for the current room each time, since an interruption may have replaced it.
    const auto fish = [] { return Room::current()->part<FishField>()->allFish(); };
    runFor(1);
    ASSERT_TRUE(waitUntil([&] { return Room::current() && !fish().empty(); }, 20));
    cmd("fish_use_torpedo",
        {{"torpedoTypeId", int(Grow::TORPEDO_GOLD_ID)}, {"goldFishId", fish().rbegin()->first}});
    runFor(1);
    // Read while the torpedo is still flying, so a later rise shows that the server has paid for
    // the hit.
    const int64_t previousGold = serverInventory()[Grow::GOLD];
    interrupt();
    EXPECT_TRUE(waitUntil([&] { return serverInventory()[Grow::GOLD] > previousGold; }, 20));
    runFor(2);
    // The extra two seconds would reveal a second report. There has to be exactly one for each
    // round, even where another weapon was used in between.
    EXPECT_EQ(requestCount("fish_torpedo_bomb"), ++reported);
  }
}

// The tray with the most valuable items opens by itself, where the player is shooting.
TEST_F(OwnWeapons, TapOnOpeningTrayUsesNothing) {
  Room& room = *Room::current();
  data().player.setGrow(Grow::GOLDEN_CUDGEL_ID, 2);
  const Value gifts = Value::list({{{"growId", Grow::GOLDEN_CUDGEL_ID}, {"value", 1}}});
  // Closes the tray first, so that each opening starts afresh, and returns 0.3 s after it, while a
  // tap still counts as meant for the sea.
  const auto open = [&] {
    room.part<Tray>()->setOpen(false);
    runFor(0.5);
    room.part<Tray>()->openForGifts(gifts);
    runFor(0.3);
    return findVisible("Button_shell_9") != nullptr;
  };
  const auto press = [&] {
    tap(*findVisible("Button_shell_9"));
    runFor(0.3);
  };
  const auto used = requestCount("fish_use_torpedo");
  ASSERT_TRUE(open());
  press();
  EXPECT_FALSE(findVisible("Button_shell_9")) << "This tap was meant for the sea.";
  ASSERT_TRUE(open());
  // By now the tray has been open long enough for a tap to choose the item.
  runFor(1);
  press();
  EXPECT_EQ(requestCount("fish_use_torpedo"), used) << "The game must ask first.";
  // The second tap on the same item is the confirmation.
  press();
  EXPECT_EQ(requestCount("fish_use_torpedo"), used + 1);
  ASSERT_TRUE(open());
  // Without a tap, the tray closes again by itself.
  runFor(4);
  EXPECT_FALSE(findVisible("Button_shell_9"));
}

}  // namespace
