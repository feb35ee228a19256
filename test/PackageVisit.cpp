// A player goes from the lobby into a game, through its rooms, and back. The game is the minimal
// one in test/sample/.
#include "engine/core/Scheduler.h"
#include "engine/file/Files.h"
#include "engine/scene/Director.h"
#include "engine/sound/Audio.h"
#include "module/game/def/VQSceneDef.h"
#include "module/game/ui/controller/PlaySceneController.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/sdk/scenestack/SceneStack.h"
#include "test/ServerFixture.h"
#include "test/sample/Sample.h"

namespace {

class PackageVisit : public ServerFixture {
 protected:
  void SetUp() override {
    startWithAgreement();
    logIn();
    // Replaces the real lobby with an empty scene that the tests can recognize by its name.
    mainController().showHall = [] {
      const auto lobby = make<Scene>();
      lobby->setName("Lobby");
      director().replaceScene(lobby);
    };
  }
  void enterRoom() {
    // An ASSERT in here ends just this function, so a test goes on even if the room was not
    // reached.
    mainController().startGameById(Sample::kId);
    press("Button_room2");
    ASSERT_TRUE(waitForNode("Text_room", "2号房"));
  }
};

TEST_F(PackageVisit, PlayerEntersRoomAndReturns) {
  mainController().startGameByName("sample");
  ASSERT_TRUE(waitForNode("LoadingBar_progress"));
  std::string shown;
  // Runs until the progress text has gone and keeps the last text seen. That text must differ from
  // 0%, which shows that the progress was displayed while the game was loading.
  ASSERT_TRUE(waitUntil([&] {
    const Node* percent = findVisible("Text_progress");
    if (!percent) return true;
    shown = percent->describeSelf();
    director().handleKey(Key::Back);  // has no effect while the game loads
    return false;
  }));
  EXPECT_NE(shown, "0%");
  EXPECT_EQ(testServers->game.lastRequestRecord["domainIdList"], Value::list({10000, 10001}));
  EXPECT_EQ(audio().musicFile(), "sample.mp3");
  // The loading screen must not stay on the stack, or the player would come back to it.
  EXPECT_FALSE(sceneStack().containSceneId(VQSceneDef::ID_SWITCH_TO_GAME));

  press("Button_room2");
  ASSERT_TRUE(waitForNode("Text_room", "2号房"));
  testServers->game.push("UPDATE_PLAYER_GOLD_ACKC", Value::record());
  ASSERT_TRUE(waitUntil([] { return sample().messageLog.ends_with("gold "); }))
      << "The game must get the message before the lobby.";

  mainController().pushScene(VQSceneDef::ID_MATCH_SELECT);  // covers the room for a while
  ASSERT_TRUE(waitForNode("Button_room2"));
  sceneStack().pop();
  ASSERT_TRUE(waitForNode("Text_room", "2号房"));
  // The first request came from entering the room, the second from returning to it after the other
  // screen was closed.
  EXPECT_EQ(requestCount("enter_game_verify"), 2)
      << "The server must send the state of the room again.";

  press("Button_exit");
  ASSERT_TRUE(waitForNode("Button_room1"));
  EXPECT_EQ(requestCount("exit_game"), 1);
  director().handleKey(Key::Back);
  ASSERT_TRUE(waitForNode("Lobby"));
  EXPECT_TRUE(mainController().isHall());
  EXPECT_EQ(audio().musicFile(), "");
}

TEST_F(PackageVisit, HundredVisitsLeaveNothingBehind) {
  // One visit comes before the counts are taken. Timers and search paths that are created once and
  // then stay would otherwise look as if the later visits had left them.
  enterRoom();
  mainController().backToHallforOriginal();  // works from any screen
  runFor(1);
  const size_t timers = scheduler().timerCount();
  const auto folders = files().searchPaths();
  for (int visit = 0; visit < 100; ++visit) {
    mainController().startGameByName("sample");
    ASSERT_EQ(Sample::instanceCount, 1);
    // The time goes from 0 to 1.4 seconds and then starts again, so visit 17 lasts 0.2 seconds.
    // The game is thus left at many different moments, even while it is still loading.
    runFor(visit % 15 * 0.1);  // each visit is a little longer
    mainController().backToHallforOriginal();
    runFor(0.1);
    ASSERT_EQ(Sample::instanceCount, 0) << visit;
  }
  runFor(1);
  EXPECT_EQ(scheduler().timerCount(), timers);
  EXPECT_EQ(files().searchPaths(), folders);
  EXPECT_EQ(sceneStack().getTop(), nullptr);

  enterRoom();
  mainController().startGameByName("sample");  // started again from its own room
  // An empty log shows that this is a new instance. The count below shows that the old one is
  // gone.
  EXPECT_EQ(sample().messageLog, "");
  ASSERT_TRUE(waitForNode("Button_room1"));
  EXPECT_EQ(Sample::instanceCount, 1);
}

TEST_F(PackageVisit, KnownRoomIsEnteredDirectly) {
  // There was no room selection on the way in, so the exit has to lead to the lobby.
  roomEntry().enter({Sample::kId, 7});  // as a page of the lobby does
  ASSERT_TRUE(waitForNode("Text_room", "7号房"));
  press("Button_exit");
  ASSERT_TRUE(waitForNode("Lobby")) << "The player didn't come from the room selection.";
}

TEST_F(PackageVisit, RefusedPlayerSeesRoomSelection) {
  // The player is refused, or let in after he closes the certification window, or sent back to the
  // room selection when he closes it. The identityTag in the reply makes the difference between
  // the last two.
  const struct {
    Value reply;
    const char* expectedNode;
    bool isEntered;
  } doors[] = {{{{"result", false}, {"failMsg", "房间已满"}}, "Button_room1", false},
               {{{"result", true}, {"identityTag", 2}}, "Button_room1", false},
               {{{"result", true}, {"identityTag", 1}, {"gameId", Sample::kId}, {"zoneId", 7}},
                "Text_room",
                true}};
  for (const auto& [reply, expectedNode, isEntered] : doors) {
    testServers->game.handlers["enter_game"] = [&](const Value&, const Value&) {
      return Value{{"ENTER_GAME_ACKC", reply}};
    };
    roomEntry().enter({Sample::kId, 7});
    if (reply.has("identityTag")) {
      ASSERT_TRUE(waitForNode("CertificationLayer"));
      // The player isn't in the room as long as the window is open.
      EXPECT_EQ(mainController().curZoneId, 0);
      press("Button_close");
    }
    ASSERT_TRUE(waitForNode(expectedNode)) << describe(reply);
    EXPECT_EQ(mainController().curZoneId, isEntered ? 7 : 0);
    // The next row must start from the lobby, outside of any zone.
    mainController().backToHallforOriginal();
  }
}

TEST_F(PackageVisit, LostConnectionOnlyDelaysEntry) {
  // Answers one request with an empty record and then removes itself, so loading can't be
  // completed with this reply. Later requests are no longer answered here.
  testServers->game.handlers["player_domain_grow"] = [&](const Value&, const Value&) {
    testServers->game.handlers.erase("player_domain_grow");
    return Value::record();
  };
  mainController().startGameByName("sample");
  runFor(3);
  ASSERT_TRUE(waitForNode("LoadingBar_progress"));
  // The server is away for a second in the middle of loading. The game has to ask again after that
  // and finish loading without help from the player.
  testServers->game.stop();
  runFor(1);
  testServers->game.start();
  EXPECT_TRUE(waitUntil([] { return findVisible("Button_room1"); }));
}

TEST_F(PackageVisit, OnlyGameLeadsBackToLogin) {
  const Hall lobby;
  // The list holds a single game, so there is nothing to choose in a lobby, and the way back from
  // the room selection leads to the login.
  data().games.setGames(
      {{"games", Value::list({{{"gameId", Sample::kId}, {"gameName", "sample"}}})}});
  // The game enters room 7 as soon as it has loaded. The first button then leads to the room
  // selection, the second one out of the game.
  mainController().roomAfterLoading = {Sample::kId, 7};
  mainController().startGameByName("sample");
  press("Button_exit");
  runFor(0.4);  // otherwise it would be a double tap
  press("Button_back");
  EXPECT_TRUE(waitForNode("LoginView"));
}

TEST_F(PackageVisit, LoginScreenEndsGame) {
  enterRoom();
  hall().showLogin();
  ASSERT_TRUE(waitForNode("LoginView"));
  runFor(0.1);
  EXPECT_EQ(Sample::instanceCount, 0);
}

TEST_F(PackageVisit, EndedMatchReturnsToRoomSelection) {
  // Confirming the message and closing it must have the same result.
  for (const char* way : {"Button_1", "Button_close"}) {
    enterRoom();
    // The cast to a reference throws if the front screen is not a play scene, so a wrong screen
    // can't go unnoticed.
    dynamic_cast<PlaySceneController&>(*sceneStack().getTop()).transferView(MATCH_VIEW_ERROR_EXIT);
    ASSERT_TRUE(waitForNode("Text_prompt", "比赛已经结束，点击“确认”返回大厅。"));
    press(way);
    ASSERT_TRUE(waitForNode("Button_room2")) << way;
    // Back in the lobby, the second round can start the game anew.
    mainController().backToHallforOriginal();
    runFor(0.5);
  }
}

}  // namespace
