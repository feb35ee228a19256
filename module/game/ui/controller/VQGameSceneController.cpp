/*
 * Starts the game's music when a screen resumes, but leaves music that is already playing alone,
 * so it doesn't restart between screens.
 */
#include "module/game/ui/controller/VQGameSceneController.h"

#include "module/game/def/VQSceneDef.h"
#include "module/game/sound/SoundManager.h"

void VQGameSceneController::onResume() {
  const int id = getSceneId();
  if (id == VQSceneDef::ID_PLAY || id == VQSceneDef::ID_SWITCH_TO_GAME) return;
  if (!soundManager().isBGSoundPlaying()) soundManager().playBg(game().def.lobbyBgSound);
}
