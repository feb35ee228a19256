#include "module/game/ui/controller/SwitchToGameSceneController.h"

#include <random>

#include "module/game/controller/MainController.h"
#include "module/game/def/VQSceneDef.h"
#include "module/game/sound/SoundManager.h"
#include "module/game/ui/scene/SwitchToGameScene.h"
#include "module/sdk/pb/Cmd.h"
#include "module/sdk/scenestack/SceneRegistry.h"

SwitchToGameSceneController::SwitchToGameSceneController(const Value& params)
    : VQGameSceneController(params) {
  setPassage();
  soundManager().stopBg();
}

void SwitchToGameSceneController::onSceneEnter() {
  getScene()->schedule(
      [this, percent = 0, chance = std::minstd_rand(std::random_device{}())]() mutable {
        percent = std::min(percent + std::uniform_int_distribution(1, 3)(chance), 100);
        dynamic_cast<SwitchToGameScene&>(*getScene()).updateProgress(percent);
      },
      0.02);
}

// The line was lost meanwhile, and the answer with it.
void SwitchToGameSceneController::handleMsg(const Message& message) {
  if (message.name == "login" && message.data["result"].toBool()) askForGrows();
}

void SwitchToGameSceneController::askForGrows() {
  Value domains = Value::list();
  for (const int id : game().def.domainGrow) domains.push(id);
  cmd("player_domain_grow", {{"gameId", game().def.id}, {"domainIdList", domains}}, this,
      [this](const Value&) {
        if (getScene()) getScene()->performWithDelay([this] { toNextScene(); }, 0.8);
      });
}

void SwitchToGameSceneController::toNextScene() {
  if (std::exchange(next_, true)) return;
  const auto [gameId, zoneId] = std::exchange(mainController().recentGame, {});
  if (gameId == game().def.id && zoneId)
    enterRecentRoom(zoneId);
  else
    mainController().pushScene(VQSceneDef::ID_MATCH_SELECT);
}

// A room that does not let the player in any more is no dead end.
void SwitchToGameSceneController::enterRecentRoom(int zoneId) {
  cmd("enter_game", {{"gameId", game().def.id}, {"zoneId", zoneId}}, this, [](const Value& reply) {
    if (reply["result"].toBool())
      mainController().handleStartGameClientMsg(reply);
    else
      mainController().pushScene(VQSceneDef::ID_MATCH_SELECT);
  });
}

REGISTER_CONTROLLER(SceneRegistry::kShared, VQSceneDef::ID_SWITCH_TO_GAME,
                    SwitchToGameSceneController);
