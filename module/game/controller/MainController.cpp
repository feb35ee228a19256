/*
 * Holds the open game and its ids, and changes them in a fixed order. Opening a game first closes
 * the previous one, then sets the id and the app, and only then pushes the loading screen, because
 * pushScene() looks up screens by the open game. Closing runs the other way and clears the ids
 * last.
 */
#include "module/game/controller/MainController.h"

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "module/game/def/Grow.h"
#include "module/game/def/VQSceneDef.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/pb/KeepAlive.h"
#include "module/sdk/scenestack/SceneStack.h"
#include "module/sdk/util/Util.h"
#include "module/sdk/util/VQInterface.h"

MainController::MainController() {
  util().delUnuseTempZip();
  // Reads curGameId at each call, so the limit follows the open game; the lobby, with id 0, gets
  // 45.
  keepAlive().maxAbsenceSeconds = [this] {
    return curGameId == 105 || curGameId == 107 ? 10 : curGameId == 109 ? 36 : 45;
  };
}

void MainController::uninit() {
  // Comes before reset(), which clears the requested room that giveUpSeat() still has to check.
  exitGame();
  roomEntry().reset();
  roomAfterLoading = {};
  keepAlive().isReconnecting = false;
}

// --- Opening and closing games ---

void MainController::startGameByName(std::string_view name) {
  start(ProjectConfig::find(name), std::string(name));
}

void MainController::startGameById(int id) {
  if (keepAlive().isLogin()) start(ProjectConfig::find(id), std::to_string(id));
}

void MainController::start(const ProjectConfig::Game* registeredGame, const std::string& nameOrId) {
  // An unknown game leaves the current one open.
  if (!registeredGame) return newTip("无此游戏：" + nameOrId);
  exitGame();
  curGameId = registeredGame->def.id;
  game_ = registeredGame->createApp(registeredGame->def);
  vqInterface().call("keepScreenOn", {{"flag", true}});
  runAndReportErrors([this] { pushScene(VQSceneDef::ID_SWITCH_TO_GAME); });
  if (!sceneStack().getTop()) exitGame();  // the loading screen couldn't be opened
}

void MainController::pushScene(int sceneId, const Value& params) {
  const int gameId = game_ ? game_->def.id : SceneRegistry::kAllGames;
  const SceneMakers makers = SceneRegistry::find(gameId, sceneId);
  if (makers.makeController && makers.makeScene) return sceneStack().push(sceneId, makers, params);
  logError("game %d has no screen %d: add REGISTER_CONTROLLER and REGISTER_SCENE", gameId, sceneId);
}

void MainController::backToHallforOriginal() {
  exitGame();
  showHall();
}

void MainController::exitGame() {
  // giveUpSeat() reads curGameId and curZoneId through currentRoom(), so they are cleared only at
  // the end. roomAfterLoading is kept on purpose: RoomEntry::enter() sets it just before start()
  // comes through here.
  if (game_) {
    roomEntry().giveUpSeat();
    sceneStack().removeToHall();
    game_ = nullptr;
    vqInterface().call("keepScreenOn", {{"flag", false}});
  }
  curGameId = curZoneId = 0;
}

void MainController::dispatchGold(int64_t gold, int64_t playerId) {
  vqsdk().sendToGame("push_update_grow",
                     {{"gold", gold},
                      {"playerId", playerId},
                      {"growList", Value::list({{{"growId", Grow::GOLD}, {"value", gold}}})},
                      {"isUpdateGold", true}});
}
