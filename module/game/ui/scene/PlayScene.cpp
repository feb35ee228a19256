/*
 * Registers PlayScene for all games under ID_PLAY.
 */
#include "module/game/ui/scene/PlayScene.h"

#include "module/game/def/VQSceneDef.h"
#include "module/sdk/scenestack/SceneRegistry.h"

REGISTER_SCENE(SceneRegistry::kAllGames, VQSceneDef::ID_PLAY, PlayScene);
