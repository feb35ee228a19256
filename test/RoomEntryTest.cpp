// Entering a room, with everything that can interrupt it.
#include "module/game/controller/RoomEntry.h"
#include "module/hall2/script/Hall.h"
#include "module/sdk/scenestack/SceneStack.h"
#include "test/ServerFixture.h"
#include "test/sample/Sample.h"

namespace {

// Runs the client against local test servers. A handler is registered by the name of a request,
// receives the replies that the server would send, and returns those that it sends instead; an
// empty record means no reply at all. With the setup below, a login leads straight back to the
// room, and the tests stop the server or replace handlers to disturb that path.
class RoomEntryTest : public ServerFixture {
 protected:
  static constexpr GameRoom kRoom{Sample::kId, 7};

  // The server has kept the player's seat, and its list of games has this game.
  void SetUp() override {
    startWithAgreement();
    testServers->game.handlers["login"] = [](const Value&, Value replies) {
      // These two fields tell the client that a seat is waiting, so it enters the room after the
      // login without a tap.
      replies.at("LOGIN_ACKC").merge({{"gameId", kRoom.gameId}, {"zoneId", kRoom.zoneId}});
      return replies;
    };
    testServers->game.handlers["games"] = [](const Value&, Value replies) {
      replies.at("GAMES_ACKC")
          .at("games")
          .push({{"gameId", Sample::kId}, {"gameName", "sample"}, {"gameOpen", 1}});
      return replies;
    };
    files().writeJson("update/module/sample/version.json", {{"major", 1}, {"minor", 0}});
  }
  bool isInRoom() { return findVisible("Text_room"); }
};

TEST_F(RoomEntryTest, ConnectionLostInAnyFrameOnlyDelaysEntry) {
  // Round n cuts the connection n frames after the login: round 0 at once, round 1 one frame
  // later. The rounds go on until the room opens before the cut, so each step of the entry gets
  // interrupted in some round, and in the last round the player is already inside.
  int frames = 0;
  for (bool arrived = false; !arrived; ++frames) {
    hall().showLogin();
    ASSERT_TRUE(waitForNode("LoginView"));
    logIn();
    for (int i = 0; i < frames && !arrived; ++i) {
      // The first call returns false and counts down to 0, and the second returns true, so one
      // frame passes in between.
      waitUntil([steps = 1]() mutable { return steps-- == 0; });  // one frame
      arrived = isInRoom();
    }
    testServers->game.stop();
    runFor(0.5);
    testServers->game.start();
    ASSERT_TRUE(waitUntil([&] { return keepAlive().isLogin() && isInRoom(); }, 30))
        << "lost in frame " << frames << "\n"
        << visibleTree();
    // A retry must not open the game a second time.
    ASSERT_EQ(Sample::instanceCount, 1);
  }
  // Guards the test itself: if the room opened almost at once, few moments would have been tried.
  EXPECT_GT(frames, 40);
}

// A player can always leave, even if there is no reply.
TEST_F(RoomEntryTest, PlayerCanLeaveWithoutReply) {
  testServers->game.handlers["exit_game"] = [](const Value&, Value) { return Value::record(); };
  for (const bool isLineLost : {false, true}) {
    hall().showLogin();
    ASSERT_TRUE(waitForNode("LoginView"));
    logIn();
    ASSERT_TRUE(waitUntil([&] { return isInRoom(); }, 30));
    roomEntry().leave();
    if (isLineLost) {
      // The line is lost shortly after the request to leave. The login that follows still offers
      // the kept seat, and the client must not take it.
      runFor(0.2);
      testServers->game.stop();
      runFor(0.5);
      testServers->game.start();
    }
    ASSERT_TRUE(waitForNode("Button_room2", "*", 40))
        << "The room selection must be open, but this is visible:\n"
        << visibleTree();
    // An entry that is still under way would bring the player back within this time.
    runFor(2);
    EXPECT_FALSE(isInRoom());
  }
}

// Whatever the server replies or omits, the player is in the room, or reads why he isn't.
TEST_F(RoomEntryTest, RefusalShowsReasonAndRoomSelection) {
  const Value full{{"result", false}, {"failMsg", "房间已满"}};
  // `requests` is the number of attempts expected. A refusal is final after one, while silence is
  // answered with one more attempt before the busy text appears.
  const struct {
    const char *request, *message;
    Value reply;
    bool afterLostConnection;
    const char* reason;
    int requests;
  } cases[] = {
      {"enter_game", "ENTER_GAME_ACKC", full, false, "房间已满", 1},
      {"enter_game_verify", "ENTER_GAME_VERIFY_ACKC", full, false, "房间已满", 1},
      {"enter_game", "ENTER_GAME_ACKC", full, true, "房间已满", 1},
      {"enter_game_verify", "ENTER_GAME_VERIFY_ACKC", full, true, "房间已满", 1},
      {"enter_game", "ENTER_GAME_ACKC", {{"result", false}}, false, RoomEntry::kBusyText, 1},
      {"enter_game", "", {}, false, RoomEntry::kBusyText, 2},
      {"enter_game_verify", "", {}, false, RoomEntry::kBusyText, 2}};
  logIn();
  for (const auto& [request, message, reply, afterLostConnection, reason, requests] : cases) {
    // Here the player has been in the room already, and the refusal meets the attempt to return to
    // it.
    if (afterLostConnection) {
      roomEntry().enter(kRoom);
      ASSERT_TRUE(waitUntil([&] { return isInRoom(); }));
      testServers->game.stop();
      runFor(0.5);
    }
    const int previousRequests = requestCount(request), previousExits = requestCount("exit_game");
    testServers->game.handlers[request] = [&](const Value&, const Value&) {
      return *message ? Value{{message, reply}} : Value::record();
    };
    // The handler has to be in place before this line, since starting the server again is what
    // triggers the new login and entry.
    afterLostConnection ? testServers->game.start() : roomEntry().enter(kRoom);
    ASSERT_TRUE(waitForNode("Text_text", reason, 40))
        << request << afterLostConnection << visibleTree();
    EXPECT_TRUE(findVisible("Button_room1")) << request;
    EXPECT_EQ(requestCount(request) - previousRequests, requests);
    EXPECT_EQ(mainController().curZoneId, 0);
    if (afterLostConnection) {
      EXPECT_GT(requestCount("exit_game"), previousExits)
          << "The server may have kept the seat, so the client must give it up.";
    }
    // From here on the server answers normally, so the tap on the second room must succeed.
    testServers->game.handlers.erase(request);
    press("Button_room2");  // the player can choose again
    ASSERT_TRUE(waitForNode("Text_room", "2号房"));
    mainController().backToHallforOriginal();
    runFor(0.5);
  }
}

TEST_F(RoomEntryTest, OneSeatIsRequestedAndLateOneIsGivenUp) {
  logIn();
  // Clears the room that the login has offered, so that the room selection opens.
  mainController().roomAfterLoading = {};
  mainController().startGameByName("sample");
  testServers->game.handlers["enter_game"] = [](const Value&, const Value&) {
    return Value::record();
  };
  press("Button_room1");
  // Zone 13 isn't offered. The player reads this at once, and no request is sent.
  roomEntry().enter({Sample::kId, 13});
  EXPECT_TRUE(waitForNode("Text_text", "没有这个房间"));
  // The request for room 1 is still unanswered. The second tap is remembered but sends nothing
  // yet, or the server could reserve two seats.
  press("Button_room2");
  EXPECT_TRUE(waitForNode("Image_wheel", "*", 1)) << "The tap must show a loading sign.";
  EXPECT_EQ(requestCount("enter_game"), 1);
  testServers->game.handlers.erase("enter_game");
  ASSERT_TRUE(waitForNode("Text_room", "2号房", 15))
      << "After ten seconds, the room that was pressed last must open.";

  press("Button_exit");
  testServers->game.setLag(1, 1);
  press("Button_room1");
  // With the lag, the reply is still on its way when the player goes back.
  runFor(0.6);
  int previousExits = requestCount("exit_game");
  director().handleKey(Key::Back);
  EXPECT_TRUE(waitUntil([&] { return requestCount("exit_game") > previousExits; }))
      << "The player has cancelled, so the client must give up the seat.";
  EXPECT_FALSE(isInRoom());
  testServers->game.setLag(0, 0);
  testServers->game.handlers["enter_game"] = [](const Value&, const Value&) {
    return Value::record();
  };
  press("Button_room1");
  mainController().backToHallforOriginal();
  previousExits = requestCount("exit_game");
  // The seat arrives when nobody waits for it any more. The client must return it with one request
  // and stay in the hall.
  testServers->game.push("ENTER_GAME_ACKC",
                         {{"result", true}, {"gameId", Sample::kId}, {"zoneId", 1}});
  EXPECT_TRUE(waitUntil([&] { return requestCount("exit_game") == previousExits + 1; }));
  EXPECT_TRUE(mainController().isHall());

  testServers->game.handlers.erase("enter_game");
  roomEntry().enter(kRoom);
  ASSERT_TRUE(waitUntil([&] { return isInRoom(); }));
  previousExits = requestCount("exit_game");
  hall().showLogin();
  EXPECT_TRUE(waitUntil([&] { return requestCount("exit_game") == previousExits + 1; }))
      << "A player who logs out must also give up his seat.";
}

}  // namespace
