// The way into a room, with everything that can come between.
#include "module/game/controller/RoomEntry.h"
#include "module/hall2/script/Hall.h"
#include "module/sdk/scenestack/SceneStack.h"
#include "test/ServerStage.h"
#include "test/sample/Sample.h"

namespace {

// Drives the client from the login or the choice of rooms into a room, while the server is cut
// off, slow, silent or refusing. Rules set on the peer replace its replies to single requests and
// stay until they are erased. The tests then look at what is visible and count the requests for
// entering and leaving, since a seat that the server has given must be either used or handed back.
class RoomWay : public ServerStage {
 protected:
  static constexpr GameRoom kRoom{Sample::kId, 7};

  // A server that has kept the player's seat, in a game that its list offers.
  void SetUp() override {
    startAgreed();
    // Each login reply names the kept seat, so logging in is enough to be led into the room.
    peer->game.rules["login"] = [](const Value&, Value replies) {
      replies.at("LOGIN_ACKC").merge({{"gameId", kRoom.gameId}, {"zoneId", kRoom.zoneId}});
      return replies;
    };
    peer->game.rules["games"] = [](const Value&, Value replies) {
      replies.at("GAMES_ACKC")
          .at("games")
          .push({{"gameId", Sample::kId}, {"gameName", "sample"}, {"gameOpen", 1}});
      return replies;
    };
    files().writeJson("update/module/sample/version.json", {{"major", 1}, {"minor", 0}});
  }
  bool isInRoom() { return findVisible("Text_room"); }
};

TEST_F(RoomWay, ALineLostAtAnyFrameOnlyDelaysIt) {
  // Round n lets n frames pass after the login before the line is cut, so each round cuts one
  // frame later. The last round is the one that reaches the room before the cut, and there the
  // line is lost inside the room.
  int frames = 0;
  for (bool arrived = false; !arrived; ++frames) {
    hall().showLogin();
    ASSERT_TRUE(sees("LoginView"));
    logIn();
    for (int i = 0; i < frames && !arrived; ++i) {
      // The condition is false when first asked and true the second time.
      until([steps = 1]() mutable { return steps-- == 0; });  // one frame
      arrived = isInRoom();
    }
    peer->game.goDown();
    pass(0.5);
    peer->game.comeUp();
    ASSERT_TRUE(until([&] { return keepAlive().isLogin() && isInRoom(); }, 30))
        << "lost in frame " << frames << "\n"
        << visibleTree();
    // Coming back must not leave a second copy of the game beside the first.
    ASSERT_EQ(Sample::alive, 1);
  }
  // Guards the test itself: if the room appeared after a few frames, hardly any moment of the way
  // would have been tried.
  EXPECT_GT(frames, 40);
}

// Whoever wants out gets out, whatever becomes of the answer.
TEST_F(RoomWay, WhoLeavesIsGone) {
  // An empty record means that no reply is sent.
  peer->game.rules["exit_game"] = [](const Value&, Value) { return Value::record(); };
  for (const bool isLineLost : {false, true}) {
    hall().showLogin();
    ASSERT_TRUE(sees("LoginView"));
    logIn();
    ASSERT_TRUE(until([&] { return isInRoom(); }, 30));
    roomEntry().leave();
    if (isLineLost) {
      pass(0.2);
      peer->game.goDown();
      pass(0.5);
      peer->game.comeUp();
    }
    ASSERT_TRUE(sees("Button_room2", "*", 40)) << "the choice of rooms, not\n" << visibleTree();
    // The login reply still names the seat, so a late return to the room would show within this
    // time.
    pass(2);
    EXPECT_FALSE(isInRoom());
  }
}

// Whatever the server says or leaves out, the player stands in the room or reads why he does not.
TEST_F(RoomWay, ARefusalLeadsToTheChoiceWithItsReason) {
  const Value full{{"result", false}, {"failMsg", "房间已满"}};
  const struct {
    const char *request, *message;
    Value reply;
    bool afterLostLine;
    const char* why;
    // A refusal is final after one request, while silence makes the client ask once more.
    int asked;
  } cases[] = {{"enter_game", "ENTER_GAME_ACKC", full, false, "房间已满", 1},
               {"enter_game_verify", "ENTER_GAME_VERIFY_ACKC", full, false, "房间已满", 1},
               {"enter_game", "ENTER_GAME_ACKC", full, true, "房间已满", 1},
               {"enter_game_verify", "ENTER_GAME_VERIFY_ACKC", full, true, "房间已满", 1},
               {"enter_game", "ENTER_GAME_ACKC", {{"result", false}}, false, RoomEntry::kBusy, 1},
               {"enter_game", "", {}, false, RoomEntry::kBusy, 2},
               {"enter_game_verify", "", {}, false, RoomEntry::kBusy, 2}};
  logIn();
  for (const auto& [request, message, reply, afterLostLine, why, times] : cases) {
    // The player is already seated when the line falls, so the rule set below meets his return and
    // not his first entry.
    if (afterLostLine) {
      roomEntry().enter(kRoom);
      ASSERT_TRUE(until([&] { return isInRoom(); }));
      peer->game.goDown();
      pass(0.5);
    }
    const int before = asked(request), left = asked("exit_game");
    peer->game.rules[request] = [&](const Value&, const Value&) {
      // The rule refers to the variables of this round, so it has to be erased before the next one
      // begins.
      return *message ? Value{{message, reply}} : Value::record();
    };
    afterLostLine ? peer->game.comeUp() : roomEntry().enter(kRoom);
    ASSERT_TRUE(sees("Text_text", why, 40)) << request << afterLostLine << visibleTree();
    EXPECT_TRUE(findVisible("Button_room1")) << request;
    EXPECT_EQ(asked(request) - before, times);
    EXPECT_EQ(mainController().curZoneId, 0);
    if (afterLostLine) {
      EXPECT_GT(asked("exit_game"), left) << "a server may have kept the seat";
    }
    peer->game.rules.erase(request);
    press("Button_room2");  // and there he can choose again
    ASSERT_TRUE(sees("Text_room", "2号房"));
    mainController().backToHallforOriginal();
    pass(0.5);
  }
}

TEST_F(RoomWay, OneSeatIsAskedForAndALateOneGivenBack) {
  logIn();
  mainController().recentGame = {};
  mainController().startGameByName("sample");
  peer->game.rules["enter_game"] = [](const Value&, const Value&) { return Value::record(); };
  press("Button_room1");
  // A room that doesn't exist is refused on the spot, without a request.
  roomEntry().enter({Sample::kId, 13});
  EXPECT_TRUE(sees("Text_text", "没有这个房间"));
  press("Button_room2");
  EXPECT_TRUE(sees("Image_wheel", "*", 1)) << "the tap was felt";
  // Three wishes, but one request: the second tap is only remembered while the first is
  // unanswered.
  EXPECT_EQ(asked("enter_game"), 1);
  peer->game.rules.erase("enter_game");
  ASSERT_TRUE(sees("Text_room", "2号房", 15)) << "the last wish, once ten seconds have passed";

  press("Button_exit");
  // The lag keeps the reply under way when the Back key is released, so the seat can only be given
  // back with a request of its own.
  peer->game.setLag(1, 1);
  press("Button_room1");
  pass(0.6);
  int left = asked("exit_game");
  director().keyReleased(Key::Back);
  EXPECT_TRUE(until([&] { return asked("exit_game") > left; })) << "the wish was withdrawn";
  EXPECT_FALSE(isInRoom());
  peer->game.setLag(0, 0);
  peer->game.rules["enter_game"] = [](const Value&, const Value&) { return Value::record(); };
  press("Button_room1");
  mainController().backToHallforOriginal();
  // Read after the return to the hall, so that only the late seat can raise the count.
  left = asked("exit_game");
  peer->game.push("ENTER_GAME_ACKC", {{"result", true}, {"gameId", Sample::kId}, {"zoneId", 1}});
  EXPECT_TRUE(until([&] { return asked("exit_game") == left + 1; }));
  EXPECT_TRUE(mainController().isHall());
}

}  // namespace
