#include "module/game/controller/RoomEntry.h"

#include "engine/core/Log.h"
#include "engine/scene/Director.h"
#include "module/game/controller/MainController.h"
#include "module/game/def/VQSceneDef.h"
#include "module/public/script/component/Waiting.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Cmd.h"
#include "module/sdk/pb/KeepAlive.h"
#include "module/sdk/scenestack/SceneStack.h"

namespace {

GameRoom currentRoom() { return {mainController().curGameId, mainController().curZoneId}; }

}  // namespace

bool isRefused(const Value& reply) {
  return !reply["result"].toBool() && !reply["failMsg"].toText().empty();
}

// Only one request waits for its reply at a time. A room that the player chooses meanwhile is
// requested after that.
void RoomEntry::enter(GameRoom room) {
  auto& controller = mainController();
  // Opens the game first, which then calls enter() again.
  if (!controller.isGameOpen(room.gameId)) {
    controller.roomAfterLoading = room;
    return controller.startGameById(room.gameId);
  }
  const int zoneCount = GameApp::current().def.zoneCount;
  if (room.zoneId < 1 || (zoneCount && room.zoneId > zoneCount))
    return handleRefusal("没有这个房间");
  wantedRoom_ = room;
  if (!enterRetryTimer_.isRunning()) requestRoom();
  showSpinner();
}

// Shows that the player waits. He can still choose another room, or cancel with the back key.
void RoomEntry::showSpinner() {
  constexpr double kSpinnerDelay = 0.5;
  Scene* scene = director().getRunningScene();
  if (!scene) return;
  if (spinner_) spinner_->removeFromParent();
  Node& spinner = blockScreen(*scene, kSpinnerDelay);
  spinner_ = Weak(&spinner);
  spinner.setTouchEnabled(false);
  spinner.scheduleUpdate([this, &spinner](double) {
    if (!wantedRoom_) spinner.removeFromParent();
  });
  director().addKeyListener(spinner, [this](Key key) {
    if (key == Key::Back) wantedRoom_ = {};
  });
}

void RoomEntry::requestRoom() {
  enterRetryTimer_.start(
      [this] {
        requestedRoom_ = wantedRoom_;
        if (!requestedRoom_) return enterRetryTimer_.stop();
        if (isInRoom_) onBeforeLeaving();
        cmd("enter_game", {{"gameId", requestedRoom_.gameId}, {"zoneId", requestedRoom_.zoneId}});
      },
      [this] {
        requestedRoom_ = {};
        handleRefusal(kBusyText);
      });
}

void RoomEntry::onEnterReply(const Value& reply) {
  const GameRoom replyRoom{int(reply["gameId"].toInt()), int(reply["zoneId"].toInt())};
  const bool isGranted = reply["result"].toBool();
  // It may be a reply to an earlier request.
  if (isGranted && requestedRoom_ && replyRoom && replyRoom != requestedRoom_)
    return logWarn("ignored ENTER_GAME_ACKC with gameId %d, zoneId %d: requested were %d, %d",
                   replyRoom.gameId, replyRoom.zoneId, requestedRoom_.gameId,
                   requestedRoom_.zoneId);
  const GameRoom lastRequestedRoom = std::exchange(requestedRoom_, {});
  enterRetryTimer_.stop();
  if (lastRequestedRoom && lastRequestedRoom == wantedRoom_)
    return isGranted ? openRoom(lastRequestedRoom) : handleRefusal(reply["failMsg"].toText());
  // The player has changed his mind, so the seat is given up.
  const bool isCurrentRoom = isInRoom_ && (!replyRoom || replyRoom == currentRoom());
  if (isGranted && !isCurrentRoom) cmd("exit_game");
  if (wantedRoom_) requestRoom();
}

void RoomEntry::openRoom(GameRoom room) {
  auto& controller = mainController();
  const bool isReconnected = !isInRoom_ && room == currentRoom();
  isInRoom_ = true;
  scheduler().cancel(toastTimer_);  // an earlier refusal doesn't matter any more
  wantedRoom_ = controller.roomAfterLoading = {};
  controller.curGameId = room.gameId;
  controller.curZoneId = room.zoneId;
  if (isReconnected) return onReturnedToRoom();
  sceneStack().remove(VQSceneDef::ID_PLAY);  // closes the previous room
  controller.pushScene(VQSceneDef::ID_PLAY, {{"gameId", room.gameId}, {"zoneId", room.zoneId}});
}

// A player who is in another room stays there.
void RoomEntry::handleRefusal(const std::string& reason) {
  wantedRoom_ = {};
  isInRoom_ ? newTip(reason) : leaveNow(reason);
}

// If the server doesn't reply, the player leaves anyway.
void RoomEntry::leave() {
  exitRetryTimer_.start([this] { requestExit(); }, [this] { leaveNow(""); });
}

void RoomEntry::requestExit() {
  onBeforeLeaving();
  cmd("exit_game");
}

void RoomEntry::onExitReply(const Value& reply) {
  auto& controller = mainController();
  exitRetryTimer_.stop();
  if (!controller.curZoneId) return;  // he has already left
  if (isRefused(reply)) return newTip(reply["failMsg"].toText());
  markRoomAsLeft();
  if (sceneStack().containSceneId(VQSceneDef::ID_MATCH_SELECT) || controller.isSingle())
    showRoomSelection();
  else
    controller.backToHallforOriginal();
}

void RoomEntry::leaveNow(const std::string& reason) {
  if (isInRoom_ || currentRoom()) requestExit();  // also if he can't return after a reconnect
  markRoomAsLeft();
  showRoomSelection();
  if (reason.empty()) return;
  // On the current screen the toast would disappear with it, so wait for the next one.
  scheduler().cancel(toastTimer_);
  toastTimer_ = scheduler().everyFrame(this, [this, reason](double) {
    const SceneController* topController = sceneStack().getTop();
    if (topController && topController->getSceneId() != VQSceneDef::ID_MATCH_SELECT) return;
    scheduler().cancel(toastTimer_);
    newTip(reason);
  });
}

void RoomEntry::markRoomAsLeft() {
  exitRetryTimer_.stop();
  mainController().curZoneId = 0;
  wantedRoom_ = mainController().roomAfterLoading = {};
  isInRoom_ = false;
}

void RoomEntry::showRoomSelection() {
  if (mainController().isHall()) return;  // the player left the game meanwhile
  if (sceneStack().containSceneId(VQSceneDef::ID_MATCH_SELECT))
    return sceneStack().removeTo(VQSceneDef::ID_MATCH_SELECT);
  sceneStack().remove(VQSceneDef::ID_PLAY);
  mainController().pushScene(VQSceneDef::ID_MATCH_SELECT);
}

// --- Called after a login, at the end of a game, and after a logout ---

void RoomEntry::resumeAfterLogin() {
  if (exitRetryTimer_.isRunning())
    return leaveNow("");  // the connection was lost while he was leaving
  isInRoom_ = false;
  if (const GameRoom room = currentRoom()) wantedRoom_ = room;
  if (wantedRoom_) requestRoom();
}

void RoomEntry::giveUpSeat() {
  // Even if the server's reply to the request for the seat hasn't arrived yet.
  if ((isInRoom_ || currentRoom() || requestedRoom_) && keepAlive().isLogin()) requestExit();
  wantedRoom_ = {};
  isInRoom_ = false;
}

void RoomEntry::reset() {
  enterRetryTimer_.stop();
  exitRetryTimer_.stop();
  wantedRoom_ = requestedRoom_ = {};
  isInRoom_ = false;
}
