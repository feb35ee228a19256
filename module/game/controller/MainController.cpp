#include "module/game/controller/MainController.h"

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "module/game/controller/KeepAlive.h"
#include "module/game/def/Grow.h"
#include "module/game/def/VQSceneDef.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/scenestack/SceneStack.h"
#include "module/sdk/util/Util.h"
#include "module/sdk/util/VQInterface.h"

MainController::MainController() { util().delUnuseTempZip(); }

void MainController::uninit() {
  exitGame();
  roomEntry().reset();
  nextRoom = {};
  keepAlive().isReconnecting = false;
}

// --- Opening and closing games ---

void MainController::startGameByName(std::string_view name) {
  start(ProjectConfig::find(name), std::string(name));
}

void MainController::startGameById(int id) {
  if (keepAlive().isLogin()) start(ProjectConfig::find(id), std::to_string(id));
}

void MainController::start(const ProjectConfig::Game* game, const std::string& name) {
  if (!game) return newTip("无此游戏：" + name);
  exitGame();
  curGameId = game->def.id;
  game_ = game->make(game->def);
  vqInterface().call("keepScreenOn", {{"flag", true}});
  guarded([this] { pushScene(VQSceneDef::ID_SWITCH_TO_GAME); });
  if (!sceneStack().getTop()) exitGame();  // the loading screen couldn't be opened
}

void MainController::pushScene(int sceneId, const Value& params) {
  const int gameId = game_ ? game_->def.id : SceneRegistry::kShared;
  const SceneParts parts = SceneRegistry::find(gameId, sceneId);
  if (parts.controller && parts.scene) return sceneStack().push(sceneId, parts, params);
  logError("game %d has no screen %d: add REGISTER_CONTROLLER and REGISTER_SCENE", gameId, sceneId);
}

void MainController::backToHallforOriginal() {
  exitGame();
  showHall();
}

void MainController::exitGame() {
  if (game_) {
    roomEntry().abandon();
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
