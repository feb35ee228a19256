#include "module/game/controller/MainController.h"

#include "engine/core/Log.h"
#include "module/game/controller/KeepAlive.h"
#include "module/game/def/Grow.h"
#include "module/game/def/VQSceneDef.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Cmd.h"
#include "module/sdk/scenestack/SceneStack.h"
#include "module/sdk/util/Util.h"
#include "module/sdk/util/VQInterface.h"

MainController::MainController() { util().delUnuseTempZip(); }

void MainController::uninit() {
  exitGame();
  recentGame = {};
  keepAlive().breakReconnect = false;
}

// --- Into a game and out of it ---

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
  pushScene(VQSceneDef::ID_SWITCH_TO_GAME);
}

void MainController::handleStartGameClientMsg(const Value& reply) {
  if (!game_) {  // asked for from the lobby: the way there is the usual one
    recentGame = {int(reply["gameId"].toInt()), int(reply["zoneId"].toInt())};
    return startGameById(recentGame.gameId);
  }
  recentGame = {};
  sceneStack().remove(VQSceneDef::ID_PLAY);  // from one room into the next
  pushScene(VQSceneDef::ID_PLAY, {{"gameId", reply["gameId"]}, {"zoneId", reply["zoneId"]}});
}

void MainController::pushScene(int sceneId, const Value& params) {
  const int game = game_ ? game_->def.id : SceneRegistry::kShared;
  const SceneParts parts = SceneRegistry::find(game, sceneId);
  if (parts.controller && parts.scene) return sceneStack().push(sceneId, parts, params);
  logError("game %d has no screen %d", game, sceneId);
}

void MainController::changeToScene(int sceneId, const Value& params) {
  if (sceneStack().containSceneId(sceneId)) return sceneStack().removeTo(sceneId);
  pushScene(sceneId, params);
}

void MainController::backToHallforOriginal() {
  exitGame();
  showHall();
}

void MainController::exitGame() {
  if (game_) {
    sceneStack().removeToHall();
    pbManager().removePBMsg(game_->def.id);
    game_ = nullptr;
    vqInterface().call("keepScreenOn", {{"flag", false}});
  }
  curGameId = curZoneId = 0;
}

void MainController::dispatchGold(int64_t gold, int64_t playerId) {
  dispatch("push_update_grow_",
           {{"gold", gold},
            {"playerId", playerId},
            {"growList", Value::list({{{"growId", Grow::GOLD}, {"value", gold}}})},
            {"isUpdateGold", true}});
}
