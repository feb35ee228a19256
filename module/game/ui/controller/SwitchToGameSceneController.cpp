/*
 * Moves a progress bar while it waits for the server's reply, then opens a room or the room
 * selection. The request starts when the scene has finished entering, and is repeated by the retry
 * timer. The bar and the request are independent, so the bar may be full before the reply arrives.
 */
#include "module/game/ui/controller/SwitchToGameSceneController.h"

#include "module/game/controller/MainController.h"
#include "module/game/def/VQSceneDef.h"
#include "module/game/sound/SoundManager.h"
#include "module/game/ui/scene/SwitchToGameScene.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/Random.h"
#include "module/sdk/pb/Cmd.h"
#include "module/sdk/scenestack/SceneRegistry.h"

SwitchToGameSceneController::SwitchToGameSceneController(const Value& params)
    : VQGameSceneController(params) {
  setReplacedByNext();
  soundManager().stopBg();
}

// The progress bar only shows that the game is loading: its progress is random.
void SwitchToGameSceneController::onSceneEnter() {
  getScene()->schedule([this] { showProgress(percent_ + randomBetween(1, 3)); }, 0.02);
}

void SwitchToGameSceneController::showProgress(int percent) {
  percent_ = std::min(percent, 100);
  // The cast throws if the scene has another class, so this controller must be used with a
  // SwitchToGameScene.
  dynamic_cast<SwitchToGameScene&>(*getScene()).updateProgress(percent_);
}

// After a reconnection, sends the request again, because its reply was lost with the connection.
void SwitchToGameSceneController::handleMsg(const Message& message) {
  if (message.name == "login" && !isNextSceneShown_ && message.data["result"].toBool())
    requestItemCounts();
}

void SwitchToGameSceneController::requestItemCounts() {
  Value domainIds = Value::list();
  for (const int id : game().def.domainGrow) domainIds.push(id);
  const Value request{{"gameId", game().def.id}, {"domainIdList", domainIds}};
  retryTimer_.start(
      [this, request] {
        // Only the arrival of the reply matters here. Its content isn't read.
        cmd("player_domain_grow", request, this, [this](const Value&) {
          retryTimer_.stop();
          // The scene may be gone when the reply arrives. Otherwise the next scene follows after
          // 0.8 seconds.
          if (getScene()) getScene()->performWithDelay([this] { toNextScene(); }, 0.8);
        });
      },
      [] {
        mainController().backToHallforOriginal();
        newTip(RoomEntry::kBusyText);
      });
}

// If the server refuses the room, RoomEntry handles that.
void SwitchToGameSceneController::toNextScene() {
  // A login during that delay sends the request again, so this can be called twice. Only the first
  // call opens a scene.
  if (std::exchange(isNextSceneShown_, true)) return;
  showProgress(100);
  // A room of another game is ignored, and the player gets the room selection of this game.
  if (const GameRoom room = mainController().roomAfterLoading; room && room.gameId == game().def.id)
    roomEntry().enter(room);
  else
    mainController().pushScene(VQSceneDef::ID_MATCH_SELECT);
  game().createMessageManagers();
}

REGISTER_CONTROLLER(SceneRegistry::kAllGames, VQSceneDef::ID_SWITCH_TO_GAME,
                    SwitchToGameSceneController);
