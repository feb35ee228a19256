#include "module/game/ui/controller/PlaySceneController.h"

#include "module/game/controller/MainController.h"
#include "module/game/def/VQSceneDef.h"
#include "module/game/sound/SoundManager.h"
#include "module/sdk/pb/Cmd.h"
#include "module/sdk/scenestack/SceneStack.h"

PlaySceneController::PlaySceneController(const Value& params)
    : VQGameSceneController(params),
      gameId(int(params["gameId"].toInt())),
      zoneId(int(params["zoneId"].toInt())) {}

// The views go with their scene.
void PlaySceneController::onPause() { view_ = playView_ = nullptr; }

void PlaySceneController::onDestory() { soundManager().stopBg(); }

void PlaySceneController::onBackPressed() {
  if (view_) view_->onBackPressed();
}

void PlaySceneController::handleMsg(const Message& message) {
  if (message.name == "exit_game") return exitMatchAck();
  if (view_) view_->handleMsg(message);
}

void PlaySceneController::transferView(int viewId) {
  if (view_ && viewId == viewId_) return;
  const bool isKept = viewId == MATCH_VIEW_PLAY && playView_;
  const Ref<VQMatchView> next = isKept ? playView_ : getMatchView(viewId);
  if (!next) return;
  if (view_ && view_ == playView_)
    view_->setVisible(false);
  else if (view_)
    view_->removeFromParent();
  view_ = next;
  viewId_ = viewId;
  if (viewId == MATCH_VIEW_PLAY) playView_ = next;
  if (!isKept) return void(getScene()->getRootView().addView(next));
  next->setVisible(true);
  next->refreshView();
}

void PlaySceneController::exitMatch() { cmd("exit_game"); }

void PlaySceneController::exitMatchAck() {
  if (sceneStack().containSceneId(VQSceneDef::ID_MATCH_SELECT) || mainController().isSingle())
    mainController().changeToScene(VQSceneDef::ID_MATCH_SELECT);
  else
    mainController().backToHallforOriginal();
}
