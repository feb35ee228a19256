/*
 * Builds the loading screen from its layout and registers it for all games. initView() must have
 * run before updateProgress(), which looks up the layout by the name "root" and writes 42 as
 * "42%".
 */
#include "module/game/ui/scene/SwitchToGameScene.h"

#include "engine/layout/Layout.h"
#include "engine/node/Label.h"
#include "engine/ui/Progress.h"
#include "module/game/def/VQSceneDef.h"
#include "module/sdk/scenestack/SceneRegistry.h"

void SwitchToGameScene::initView() {
  getRootView().addView(loadLayout("game/res/SwitchToGame.csb"));
}

void SwitchToGameScene::updateProgress(int percent) {
  const Node& layout = getRootView().child("root");
  layout.child<LoadingBar>("LoadingBar_progress").setPercent(float(percent));
  layout.child<Label>("Text_progress").setText(std::to_string(percent) + "%");
}

REGISTER_SCENE(SceneRegistry::kAllGames, VQSceneDef::ID_SWITCH_TO_GAME, SwitchToGameScene);
