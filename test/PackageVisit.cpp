// A player's way from the lobby into a game, through its rooms and out again, with a small game of
// the test's own.
#include "engine/core/Scheduler.h"
#include "engine/file/Files.h"
#include "engine/scene/Director.h"
#include "engine/sound/Audio.h"
#include "engine/walk/Visible.h"
#include "module/game/def/VQSceneDef.h"
#include "module/hall2/script/MyApp.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/public/script/core/MainController.h"
#include "module/sdk/scenestack/SceneStack.h"
#include "test/ServerStage.h"
#include "test/sample/Sample.h"

namespace {

class PackageVisit : public ServerStage {
 protected:
  void SetUp() override {
    startAgreed();
    loginManager().loginGuest();
    ASSERT_TRUE(until([] { return mainController().isLogin(); }));
    mainController().showHall = [] {
      const auto lobby = make<Scene>();
      lobby->setName("Lobby");
      director().replaceScene(lobby);
    };
  }
  bool sees(const char* name, const char* text = "*") {
    return until(
        [=] {
          const Node* node = findVisible(name);
          return node && showsText(*node, text);
        },
        5);
  }
  void press(const char* name) {
    ASSERT_TRUE(sees(name)) << visibleTree();
    tap(*findVisible(name));
  }
  void enterRoom() {
    mainController().startGameById(Sample::kId);
    press("Button_room2");
    ASSERT_TRUE(sees("Text_room", "2号房"));
  }
};

TEST_F(PackageVisit, IntoARoomAndBack) {
  mainController().startGameByName("sample");
  ASSERT_TRUE(sees("LoadingBar_progress"));
  std::string shown;
  ASSERT_TRUE(until([&] {
    const Node* percent = findVisible("Text_progress");
    if (!percent) return true;
    shown = percent->describeSelf();
    director().keyReleased(Key::Back);  // does nothing here
    return false;
  }));
  EXPECT_NE(shown, "0%");
  EXPECT_EQ(peer->game.lastRequest["domainIdList"], Value::list({10000, 10001}));
  EXPECT_EQ(audio().music(), "sample.mp3");
  EXPECT_FALSE(sceneStack().containSceneId(VQSceneDef::ID_SWITCH_TO_GAME));

  press("Button_room2");
  ASSERT_TRUE(sees("Text_room", "2号房"));
  peer->game.push("UPDATE_PLAYER_GOLD_ACKC", Value::record());
  ASSERT_TRUE(until([] { return sample().heard == "gold "; }, 5))
      << "the game goes before the lobby";

  press("Button_exit");
  ASSERT_TRUE(sees("Button_room1"));
  EXPECT_EQ(peer->game.asked["exit_game"], 1);
  director().keyReleased(Key::Back);
  ASSERT_TRUE(sees("Lobby"));
  EXPECT_TRUE(mainController().isHall());
  EXPECT_EQ(audio().music(), "");
}

TEST_F(PackageVisit, AHundredVisitsLeaveNothingBehind) {
  enterRoom();
  mainController().backToHallforOriginal();  // from wherever one is
  pass(1);
  const size_t timers = scheduler().count();
  const auto folders = files().searchPaths();
  for (int visit = 0; visit < 100; ++visit) {
    mainController().startGameByName("sample");
    ASSERT_EQ(Sample::alive, 1);
    pass(visit % 15 * 0.1);  // each time a little further
    mainController().backToHallforOriginal();
    pass(0.1);
    ASSERT_EQ(Sample::alive, 0) << visit;
  }
  pass(1);
  EXPECT_EQ(scheduler().count(), timers);
  EXPECT_EQ(files().searchPaths(), folders);
  EXPECT_EQ(sceneStack().getTop(), nullptr);

  enterRoom();
  mainController().startGameByName("sample");  // again, from within
  EXPECT_EQ(sample().heard, "");
  ASSERT_TRUE(sees("Button_room1"));
  EXPECT_EQ(Sample::alive, 1);
}

TEST_F(PackageVisit, ARememberedRoomIsEnteredDirectly) {
  mainController().handleStartGameClientMsg({{"gameId", Sample::kId}, {"zoneId", 7}});
  ASSERT_TRUE(sees("Text_room", "7号房"));
  press("Button_exit");
  ASSERT_TRUE(sees("Lobby")) << "there was no choice of a room to go back to";

  const Value refusals[] = {{{"result", false}, {"failMsg", "房间已满"}},
                            {{"result", true}, {"identityTag", 2}}};
  for (const Value& refusal : refusals) {
    peer->game.rules["enter_game"] = [&](const Value&, const Value&) {
      return Value{{"ENTER_GAME_ACKC", refusal}};
    };
    mainController().recentGame = {Sample::kId, 7};
    mainController().startGameByName("sample");
    ASSERT_TRUE(sees("Button_room1")) << describe(refusal);
    EXPECT_EQ(mainController().curZoneId, 0);
    press("Button_back");
    ASSERT_TRUE(sees("Lobby"));
  }
}

TEST_F(PackageVisit, ALostLineOnTheWayInDelaysIt) {
  peer->game.rules["player_domain_grow"] = [&](const Value&, const Value&) {
    peer->game.rules.erase("player_domain_grow");
    return Value::record();
  };
  mainController().startGameByName("sample");
  pass(3);
  ASSERT_TRUE(sees("LoadingBar_progress"));
  peer->game.goDown();
  pass(1);
  peer->game.comeUp();
  EXPECT_TRUE(until([] { return findVisible("Button_room1"); }, 15));
}

TEST_F(PackageVisit, ALobbyOfOneGameIsNoPlaceToGo) {
  const Hall lobby;
  data().games.setGames(
      {{"games", Value::list({{{"gameId", Sample::kId}, {"gameName", "sample"}}})}});
  mainController().recentGame = {Sample::kId, 7};
  mainController().startGameByName("sample");
  press("Button_exit");
  press("Button_back");
  EXPECT_TRUE(sees("LoginView"));
}

TEST_F(PackageVisit, TheLoginScreenEndsTheGame) {
  enterRoom();
  hall().showLogin();
  ASSERT_TRUE(sees("LoginView"));
  pass(0.1);
  EXPECT_EQ(Sample::alive, 0);
}

}  // namespace
