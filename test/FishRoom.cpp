// Entering and leaving fishing rooms of the test server, also with delays and lost connections.
#include <cstdlib>
#include <set>

#include "engine/core/Log.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/guns/Bullets.h"
#include "module/kelpora/script/guns/CannonLevel.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/wins/WinAnimations.h"
#include "peer/room/RoomServer.h"
#include "test/RoomVisitFixture.h"

#ifdef __SANITIZE_ADDRESS__
extern "C" size_t __sanitizer_get_current_allocated_bytes();
#else
// With zero for both sides the memory checks below hold for any number of visits, as 0 < 0 +
// 30'000.
static size_t __sanitizer_get_current_allocated_bytes() { return 0; }  // needs sanitizers
#endif

namespace {

class FishRoom : public RoomVisitFixture {
 protected:
  // Leaving needs an answer from the server, so the room stays current for some frames. A test
  // that enters another zone has to wait for its end.
  void leave() {
    roomEntry().leave();
    ASSERT_TRUE(waitUntil([] { return !Room::current(); }));
  }
};

TEST_F(FishRoom, FiftyVisitsDoNotLeakMemory) {
  testServers->game.playerFacts.set("guests", 0);
  size_t earlyBytes = 0;
  for (int visit = 1; visit <= 50; ++visit) {
    // Odd visits go to zone 2 and even ones to zone 1.
    enterZone(1 + visit % 2);
    runFor(1);
    leave();
    const size_t bytes = __sanitizer_get_current_allocated_bytes();
    // By the fourth visit both zones have been seen twice, so what is loaded once and kept is part
    // of the base value. The 46 visits after it may add less than 30'000 bytes together.
    if (visit == 4) earlyBytes = bytes;
    if (visit % 10 != 0) continue;
    EXPECT_LT(bytes, earlyBytes + 30'000) << "after " << visit << " visits";
  }
}

// Whatever the first wave of the zone is. After a reconnection during a season, its fish must be
// visible, too.
TEST_F(FishRoom, SeaIsNeverEmptyOnEntry) {
  testServers->game.playerFacts.set("guests", 0);
  // Asks for the current room on each call, as a reconnection replaces it. A fish at 700, 500
  // counts for column 2 and row 2. Fish outside the visible area are skipped first; int() cuts
  // toward zero, so one at x = -100 would otherwise count for column 0.
  const auto partsWithFish = [] {  // how many of 4 x 3 equal parts of the sea have fish
    const Room& room = *Room::current();
    std::set<std::pair<int, int>> parts;
    for (const auto& [id, fish] : room.part<FishField>()->allFish())
      if (const auto [x, y] = fish->getPosition(); room.fieldView.visibleArea().contains({x, y}))
        parts.emplace(int(x / 320), int(y / 240));
    return parts.size();
  };
  for (int zone = 1; zone <= 12; ++zone) {
    enterZone(zone);
    runFor(0.2);
    EXPECT_GE(partsWithFish(), 4u) << "zone " << zone;
    // The last room is kept for the reconnection below.
    if (zone < 12) leave();
  }
  RoomServer& server = *testServers->rooms.anyRoom();
  // Starting from the first second of a season makes sure that the connection is lost well within
  // it, not at a change.
  ASSERT_TRUE(waitUntil([&] { return server.millisSinceSeasonStart() < 1000; }, 120))
      << "The server must start a season.";
  runFor(12);
  testServers->game.stop();
  runFor(0.1);
  testServers->game.start();
  // While reconnecting there may be no room, or one that still waits for its state. Neither can be
  // asked for fish.
  ASSERT_TRUE(waitUntil([] { return Room::current() && !Room::current()->awaitsState(); }, 30));
  runFor(0.2);
  EXPECT_GE(partsWithFish(), 4u);
}

// When the player leaves the room, his avatar frame is taken off if it has expired or if he doesn't
// own it any more.
TEST_F(FishRoom, ExpiredAvatarFrameIsTakenOffAfterRoom) {
  constexpr int kFrame = 62003;
  // The three ends are a time long past, a frame that isn't owned, and one without end. Only the
  // last may still be worn after the room.
  for (const int64_t ends : {int64_t(1), int64_t(0), int64_t(ShopData::Permanent)}) {
    serverInventory()[kFrame] = ends;
    // The count of FrameType is the id of the worn frame, not a number of pieces.
    serverInventory()[Grow::FrameType] = kFrame;
    enterZone(1);
    EXPECT_EQ(data().player.count(Grow::FrameType), kFrame);
    leave();
    EXPECT_EQ(data().player.count(Grow::FrameType), ends == ShopData::Permanent ? kFrame : 0)
        << ends;
  }
}

TEST_F(FishRoom, HeldTouchFiresAgainAfterReconnection) {
  testServers->game.playerFacts.set("guests", 0);
  enterZone(1);
  const auto shots = [this] { return requestCount("kvor_bullet_create"); };
  // The reference keeps the old room in memory. Otherwise the new one could get the same address
  // and the comparison below would never see a difference.
  const Ref<Room> previousRoom(Room::current());
  // The finger is never lifted in this test. The new room has to take over the touch without
  // another event.
  director().touchDown(0, {640, 300});
  runFor(1);
  EXPECT_GT(shots(), 3);

  testServers->game.stop();
  runFor(0.1);
  testServers->game.start();
  // Taken before any frame runs with the new connection, so each shot fired before the room is
  // ready would raise the count.
  const int shotsBeforeLoss = shots();
  ASSERT_TRUE(waitUntil(
      [&] {
        const Room* newRoom = Room::current();
        return newRoom && newRoom != previousRoom.get() && !newRoom->awaitsState();
      },
      30));
  EXPECT_EQ(shots(), shotsBeforeLoss) << "These shots would cost coins, but have no bullets.";
  runFor(1);
  EXPECT_GT(shots(), shotsBeforeLoss + 3);

  director().cancelTouches();  // the window has lost the focus
  // Shots sent just before the touch ended may still arrive in this time.
  runFor(0.3);
  const int lastShots = shots();
  runFor(1);
  EXPECT_EQ(shots(), lastShots);
}

TEST_F(FishRoom, WaitingWindowsOpenAfterReconnection) {
  for (const bool isInBackground : {false, true}) {
    SCOPED_TRACE(isInBackground ? "after a long time in the background"
                                : "after a lost connection");
    enterZone(1);
    runFor(1);
    // Either a window or an animation covers the room, so the windows pushed next have to wait.
    if (isInBackground)
      showPopup("popupsetting");  // is closed when the player returns
    else
      Room::current()->part<WinAnimations>()->showInMiddle(WinAnimations::Importance::Arrival,
                                                           "bossComes");
    pushFromServer("FISH_POWER_GIFT_INFO_ACKC",
                   {{"shopId", 2}, {"endTime", kNowMillis + 600'000}, {"popWindow", true}});
    // This offer ends after four seconds, while the room is still covered, so it must be dropped
    // when its turn comes.
    pushFromServer("FISH_LIMIT_GIFT_INFO_ACKC",
                   {{"open", true},
                    {"popup", true},
                    {"zoneId", 1},
                    {"shopInfo", {{"shopId", 5601}, {"endTime", wallMillis() + 4'000}}}});
    pushFromServer("FISH_CANNON_UPGRADE_ACKC",
                   {{"seat", Room::current()->ownSeat()->seatNumber}, {"level", 40}});
    runFor(1);
    EXPECT_FALSE(findPopup("luckgifts")) << "Something covers the room.";
    isInBackground ? director().enterBackground() : testServers->game.stop();
    runFor(isInBackground ? 60 : 5);  // the animation ends
    isInBackground ? director().enterForeground() : testServers->game.start();
    runFor(15);
    ASSERT_TRUE(findPopup("luckgifts")) << visibleTree();
    // Closing the first window gives the next one its turn. Only now could the ended offer appear.
    findPopup("luckgifts")->removeSelf();
    runFor(1);
    EXPECT_FALSE(findPopup("fishlimit")) << "This offer has ended.";
    EXPECT_TRUE(hall().getView("PayFirstView")) << "The new cannon level opens it.";
    leave();
  }
}

TEST_F(FishRoom, NoWindowOpensWhilePlayerIsLeaving) {
  enterZone(1);
  runFor(1);
  // Replies take 1.5 s, so one second after the request the player is still in the room. That
  // makes sure the window is held back by the leaving and not by a missing room.
  testServers->game.setLag(1.5, 1.5);
  roomEntry().leave();
  Room::current()->openLater(0, [] { showPopup("popupsetting"); });
  runFor(1);
  ASSERT_TRUE(Room::current());
  EXPECT_FALSE(findPopup("popupsetting"));
}

// Each reply is so late that the room's timer ends between the login and the confirmation of the
// seat.
TEST_F(FishRoom, CaughtEggSurvivesReconnection) {
  constexpr int kEgg = 54;
  testServers->game.playerFacts.set("guests", 0);
  enterZone(1);
  RoomServer& server = *testServers->rooms.anyRoom();
  // The catch is made on the server, so the test depends on no aim or luck.
  server.catchFishOfKind(*server.firstPlayerSeat(), kEgg);
  runFor(2);
  const int checks = requestCount("enter_game_verify");
  testServers->game.setLag(2.1, 2.1);
  testServers->game.stop();
  runFor(0.1);
  testServers->game.start();
  // The client sends this request, so it shows that the egg's countdown survived the change of
  // rooms.
  EXPECT_TRUE(waitUntil([this] { return requestCount("fish_open_egg") > 0; }, 30))
      << "The egg must open when its time is up.";
  // One more check is the reconnection itself. A second would mean that entering had been started
  // over.
  EXPECT_EQ(requestCount("enter_game_verify"), checks + 1);
}

TEST_F(FishRoom, PlayerGetsUnopenedEggWhenHeLeaves) {
  constexpr int kEgg = 54;
  testServers->game.playerFacts.set("guests", 0);
  enterZone(1);
  RoomServer& server = *testServers->rooms.anyRoom();
  server.catchFishOfKind(*server.firstPlayerSeat(), kEgg);
  // Long enough for the catch to reach the client, but the egg is still closed.
  runFor(2);
  // Read after the catch, so the difference is what leaving adds.
  const int64_t previousGold = serverInventory()[Grow::GOLD];
  leave();
  EXPECT_TRUE(waitForNode("CurrentAwardView"));
  EXPECT_GT(serverInventory()[Grow::GOLD], previousGold);
  EXPECT_EQ(data().player.displayedCount(Grow::GOLD), serverInventory()[Grow::GOLD]);
}

// The reward of a race task and a purchase are sent only to the player who gets them.
TEST_F(FishRoom, OtherPlayersAreShownWithTheirRewards) {
  constexpr int kRaceZone = 9, kTaskFish = 9, kNeededCount = 3, kOtherPlayer = 5;
  testServers->game.playerFacts.set("guests", 0);
  enterZone(kRaceZone);
  RoomServer& server = *testServers->rooms.anyRoom();
  // This player exists on the server only. The client under test learns of him just by what the
  // room sends.
  RoomServer::Seat& otherSeat = *server.enter(kOtherPlayer, 0);
  // Raising the amount sends nothing by itself. The purse shown at the end can only agree if later
  // messages bring the new total.
  server.gold(otherSeat) += 500;
  for (int i = 0; i < kNeededCount; ++i) {
    server.catchFishOfKind(otherSeat, kTaskFish);
    runFor(1);
  }
  const SeatRecord& shownSeat = *Room::current()->seat(otherSeat.number);
  const int scoreItem = Room::current()->zone.raceScoreId;
  EXPECT_GT(shownSeat.itemCount(scoreItem), 50);
  EXPECT_EQ(shownSeat.itemCount(scoreItem), server.inventory(otherSeat)[scoreItem]);
  EXPECT_EQ(shownSeat.purse().shownAmount(), server.gold(otherSeat));
}

// The server lets the player in, but never sends who is in the room. Or it sends nothing more at
// all.
TEST_F(FishRoom, PlayerLeavesRoomIfServerIsSilent) {
  testServers->game.playerFacts.set("without", "players");
  for (const bool isMute : {false, true}) {
    if (isMute)
      testServers->game.handlers["enter_game_verify"] = [](const Value&, const Value& reply) {
        return reply;
      };
    roomEntry().enter({Kelpora::kId, 1});
    ASSERT_TRUE(waitUntil([] { return Room::current(); }, 30));
    std::string log;
    // The sink writes to a local string, so it has to be removed before this pass of the loop
    // ends.
    setLogSink([&log](LogLevel, const std::string& line) { log += line + "\n"; });
    EXPECT_TRUE(waitForNode("Text_text", RoomEntry::kBusyText, 25)) << isMute;
    setLogSink({});
    EXPECT_FALSE(Room::current());
    // The log must name what was missing, which tells the two kinds of silence apart.
    EXPECT_NE(log.find(isMute ? "sent no KVOR_INIT_GAME_ACKC" : "sent no seat"), log.npos) << log;
  }
}

// 1: the player may skip the form for his real name; 2: he must fill it in.
TEST_F(FishRoom, ReconnectSkipsOnlyTheOptionalRealNameForm) {
  enterZone(1);
  for (const int form : {1, 2}) {
    // Set after the first login, so only the login of the reconnection gets the changed reply.
    testServers->game.handlers["login"] = [form](const Value&, Value replies) {
      replies.at("LOGIN_ACKC")
          .at("playerInfo")
          .merge({{"realNameState", 0}, {"realNameWindow", form}});
      return replies;
    };
    testServers->game.stop();
    runFor(3);
    testServers->game.start();
    ASSERT_TRUE(waitUntil([] { return keepAlive().isLogin(); }, 20));
    runFor(1);
    // The optional form is cleared to 0, as the player is in the middle of a game. The required
    // one keeps its 2.
    EXPECT_EQ(data().player.getPlayer()["realNameWindow"].toInt(), form == 1 ? 0 : 2);
  }
}

TEST_F(FishRoom, FishBeforeRoomStateAreRequestedAgain) {
  // An empty sea at first, so that no fish leaves meanwhile.
  testServers->game.playerFacts.set("underWay", 0);
  enterZone(1);
  Room& room = *Room::current();
  const auto hasFish = [&] { return !room.part<FishField>()->allFish().empty(); };
  ASSERT_TRUE(waitUntil(hasFish, 20));
  room.clearAndAwaitState();
  // The message about fish comes while the room still waits for its state, so it can't be used
  // yet.
  pushFromServer("KVOR_CREATE_FISH_ACKC", Value::record());
  // The state carries the server's present time, so that the room's clock fits the fish that
  // follow.
  pushFromServer("KVOR_INIT_GAME_ACKC",
                 {{"curTime", testServers->rooms.anyRoom()->millisSinceSeasonStart()}});
  // One second is too short to wait for the next new fish by chance, so the client must ask for
  // those that are there.
  EXPECT_TRUE(waitUntil(hasFish, 1));

  runFor(3);
  // The reference keeps the fish alive, so a new one can't get its address and pass for the same
  // object.
  const Ref<Fish> first = room.part<FishField>()->allFish().begin()->second;
  cmd("kvor_sync");
  runFor(0.5);
  EXPECT_EQ(room.part<FishField>()->find(first->id), first.get())
      << "The fish must not be created again.";
}

// The connection delays the server's time, so that several replies arrive together.
TEST_F(FishRoom, LateReplyDoesNotMoveFishBack) {
  testServers->game.playerFacts.set("underWay", 0);  // no season begins meanwhile
  enterZone(1);
  const RoomClock& clock = Room::current()->clock;
  // Delays are spread from a fifth of the maximum up to the maximum, such as 1 to 5 s. The pass
  // without delay comes last, so that the clock can settle before it is compared with the server.
  for (const double maxSeconds : {5., 9., 0.}) {
    testServers->game.setLag(maxSeconds / 5, maxSeconds);
    cmd("kvor_sync");  // the relief for broke players sends this, too
    for (const double end = steadySeconds() + 20; steadySeconds() < end;) {
      const double previousTime = clock.now();
      // Runs a single frame at a time, so a step back is seen even if the next frame makes up for
      // it.
      runFor(frameSeconds);
      ASSERT_GE(clock.now(), previousTime) << "with up to " << maxSeconds << " s";
    }
  }
  EXPECT_NEAR(clock.now(), double(testServers->rooms.anyRoom()->millisSinceSeasonStart()) / 1000,
              0.5);
}

// Four guns fire at full rate over a slow connection, with catches of all kinds, changed cannon
// levels, new totals and interrupted animations. The client and the server must agree on the coins.
// To run it for ten minutes: SOAK=600 build/check/tests --gtest_filter='*Soak*'
TEST_F(FishRoom, SoakTestKeepsCoinsEqual) {
  const char* soakSeconds = std::getenv("SOAK");
  // The time is divided among three phases: 20 s each by default, 200 s with SOAK=600.
  const double phaseSeconds = (soakSeconds ? std::atof(soakSeconds) : 60) / 3;
  testServers->game.setLag(0.05, 0.2);
  data().player.setGrow(Grow::RELIEF_CNT, 0);
  enterZone(2);
  RoomServer& server = *testServers->rooms.anyRoom();
  const auto botCount = [&] {
    return std::ranges::count(server.seats, true, &RoomServer::Seat::isBot);
  };
  ASSERT_TRUE(waitUntil([&] { return botCount() == 3; }, 120))
      << "Simulated players must fill the room.";
  // An empty seat agrees with anything. A taken one must be known to the client and show exactly
  // the amount of the server.
  const auto agrees = [&](const RoomServer::Seat& seat) {
    const SeatRecord* shown = Room::current()->seat(seat.number);
    return !seat.player || (shown && shown->purse().shownAmount() == server.gold(seat));
  };

  constexpr int kKinds[] = {1, 7, 17, 21, 22, 38, 32};
  size_t previousBytes = 0, turn = 0;
  for (int phase = 0; phase < 3; ++phase) {
    // The turn goes on counting through all phases, so each phase meets other combinations of the
    // events below.
    for (const double end = steadySeconds() + phaseSeconds; steadySeconds() < end; ++turn) {
      Room& room = *Room::current();
      room.part<Guns>()->isAutoFireOn = true;
      // The steps spread the aim over the sea without random numbers, so a failure can be
      // repeated. Turn 0 aims at 200, 100 and turn 10 at 270, 310.
      director().touchDown(0, {float(200 + turn * 97 % 900), float(100 + turn * 61 % 400)});
      runFor(0.5);
      director().touchUp(0, {});
      // Turns 0, 3, 6 and 9 serve seats 0, 3, 2 and 1, each with the next kind of the list. Empty
      // seats are passed over.
      if (RoomServer::Seat& seat = server.seats[turn % 4]; turn % 3 == 0 && seat.player)
        server.catchFishOfKind(seat, kKinds[turn / 3 % std::size(kKinds)]);
      // Multiples of five are even and odd by turns, so the level is lowered at turn 10 and raised
      // at turn 15 and doesn't drift away.
      if (turn % 5 == 0) turn % 2 ? raiseCannonLevel(room) : lowerCannonLevel(room);
      if (turn % 11 == 0) {
        RoomServer::Seat& own = *server.firstPlayerSeat();
        server.gold(own) += 500;
        // The message carries the whole new amount and not the difference, while own shots and
        // catches may still be under way.
        pushFromServer(
            "PUSH_UPDATE_GROW_ACKC",
            {{"growList", Value::list({{{"growId", Grow::GOLD}, {"value", server.gold(own)}}})}});
      }
      // This happens first at turn 22, which also changes the total, so the new amount is followed
      // at once by the pause.
      if (turn % 23 == 22) {  // the game goes to the background, and back
        director().enterBackground();
        runFor(1);
        director().enterForeground();
      }
    }
    // The firing has to stop first, or the amounts would go on changing while they are compared.
    Room::current()->part<Guns>()->isAutoFireOn = false;
    // Golden eggs show their coins only after a minute.
    for (const RoomServer::Seat& seat : server.seats)
      EXPECT_TRUE(waitUntil([&] { return agrees(seat); }, 90))
          << "seat " << seat.number << " must show " << server.gold(seat);
    pushFromServer("KVOR_SCENE_CHANGE_ACKC", Value::record());
    EXPECT_EQ(Room::current()->part<Bullets>()->ownBulletsInFlight(), 0)
        << "The tide must remove all bullets.";
    const size_t bytes = __sanitizer_get_current_allocated_bytes();
    // Only the last phase is compared, with the one before it. The earlier phases still load
    // pictures and sounds of fish and wins not seen before.
    if (phase == 2) {
      EXPECT_LT(bytes, previousBytes + 3'000'000)
          << "Only what is seen for the first time may use more memory.";
    }
    previousBytes = bytes;
  }
}

// The parameter is the zone, so each room is a test of its own and can be run alone.
class EveryRoom : public FishRoom, public testing::WithParamInterface<int> {};

// The player fires for ten minutes, next to simulated players, and meets all fish of the room.
TEST_P(EveryRoom, KeepsCoinsEqualForTenMinutes) {
  // Large enough that ten minutes of firing can't use them up, as the gun would then fall silent.
  constexpr int64_t kGold = 2'000'000'000, kRaceBullets = 10'000;
  serverInventory()[Grow::GOLD] = kGold;
  for (const char* race : {"goldRace", "pointRace"}) testServers->game.playerFacts.set(race, 1);
  for (const char* bullets : {"KVOR_MATCH_BULLET_ID", "PointRace_Bullet"})
    serverInventory()[idOf(bullets)] = kRaceBullets;
  enterZone(GetParam());
  // Ten frames per second make 6000 frames of the ten minutes, fewer than a smoother rate would
  // need.
  frameSeconds = 1 / 10.;
  const int before = requestCount("kvor_bullet_bomb");
  int turn = 0;
  for (const double end = steadySeconds() + 600; steadySeconds() < end; ++turn) {
    // A window opened by a win or an offer would catch the touch, and the gun would not fire in
    // this turn.
    closeWindows();
    director().touchDown(0, {float(200 + turn * 97 % 900), float(100 + turn * 61 % 400)});
    runFor(5);
    director().touchUp(0, {});
  }
  // Without hits the amounts would agree for no reason, so the test first proves that the guns
  // worked.
  EXPECT_GT(requestCount("kvor_bullet_bomb"), before + 500);
  ASSERT_TRUE(Room::current()) << visibleTree();
  // Closes windows on each try, too, since new ones may still open while the last wins are being
  // shown.
  const auto agrees = [this] {
    closeWindows();
    return Room::current()->ownSeat()->purse().shownAmount() == serverInventory()[Grow::GOLD];
  };
  EXPECT_TRUE(waitUntil(agrees, 90)) << visibleTree();
}
// The end of the range is excluded, so these are zones 1 to 12.
INSTANTIATE_TEST_SUITE_P(Zones, EveryRoom, testing::Range(1, 13));

}  // namespace
