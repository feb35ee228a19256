/*
 * Connects the room selection with the lobby and with the room entry, which gets the chosen zone
 * together with the id of this game.
 */
#include "module/game/ui/controller/MatchSelectSceneController.h"

#include "module/game/controller/MainController.h"
#include "module/game/def/VQSceneDef.h"
#include "module/game/sound/SoundManager.h"
#include "module/sdk/scenestack/SceneRegistry.h"

MatchSelectSceneController::MatchSelectSceneController(const Value& params)
    : VQGameSceneController(params) {
  setDefaultTransition(false);
}

// The base class starts this music in onResume(), and it repeats, so it would play on without this
// call.
void MatchSelectSceneController::onDestory() { soundManager().stopBg(); }

void MatchSelectSceneController::onBackPressed() { mainController().backToHallforOriginal(); }

void MatchSelectSceneController::signupMatch(int zoneId) {
  roomEntry().enter({game().def.id, zoneId});
}

REGISTER_CONTROLLER(SceneRegistry::kAllGames, VQSceneDef::ID_MATCH_SELECT,
                    MatchSelectSceneController);
