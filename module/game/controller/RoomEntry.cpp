#include "module/game/controller/RoomEntry.h"

#include "engine/core/Log.h"
#include "engine/scene/Director.h"
#include "module/game/controller/KeepAlive.h"
#include "module/game/controller/MainController.h"
#include "module/game/def/VQSceneDef.h"
#include "module/public/script/component/Waiting.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Cmd.h"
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
  auto& main = mainController();
  if (!main.isPlaying(room.gameId)) {  // opens the game first, which then calls enter() again
    main.nextRoom = room;
    return main.startGameById(room.gameId);
  }
  const int zones = GameApp::current().def.zones;
  if (room.zoneId < 1 || (zones && room.zoneId > zones)) return refuse("没有这个房间");
  wantedRoom_ = room;
  if (!enterTimer_.isRunning()) requestRoom();
  showWaiting();
}

// Shows that the player waits. He can still choose another room, or cancel with the back key.
void RoomEntry::showWaiting() {
  constexpr double kWheelDelay = 0.5;
  Scene* scene = director().getRunningScene();
  if (!scene) return;
  if (waitingSign_) waitingSign_->removeFromParent();
  Node& sign = blockScreen(*scene, kWheelDelay);
  waitingSign_ = Weak(&sign);
  sign.setTouchEnabled(false);
  sign.scheduleUpdate([this, &sign](double) {
    if (!wantedRoom_) sign.removeFromParent();
  });
  director().addKeyListener(sign, [this](Key key) {
    if (key == Key::Back) wantedRoom_ = {};
  });
}

void RoomEntry::requestRoom() {
  enterTimer_.start(
      [this] {
        requestedRoom_ = wantedRoom_;
        if (!requestedRoom_) return enterTimer_.stop();
        if (isInRoom_) beforeLeaving();
        cmd("enter_game", {{"gameId", requestedRoom_.gameId}, {"zoneId", requestedRoom_.zoneId}});
      },
      [this] {
        requestedRoom_ = {};
        refuse(kBusy);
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
  const GameRoom room = std::exchange(requestedRoom_, {});
  enterTimer_.stop();
  if (room && room == wantedRoom_)
    return isGranted ? openRoom(room) : refuse(reply["failMsg"].toText());
  // The player has changed his mind, so the seat is given up.
  const bool isCurrentRoom = isInRoom_ && (!replyRoom || replyRoom == currentRoom());
  if (isGranted && !isCurrentRoom) cmd("exit_game");
  if (wantedRoom_) requestRoom();
}

void RoomEntry::openRoom(GameRoom room) {
  auto& main = mainController();
  const bool isReconnected = !isInRoom_ && room == currentRoom();
  isInRoom_ = true;
  scheduler().cancel(toastTimer_);  // an earlier refusal doesn't matter any more
  wantedRoom_ = main.nextRoom = {};
  main.curGameId = room.gameId;
  main.curZoneId = room.zoneId;
  if (isReconnected) return returned();
  sceneStack().remove(VQSceneDef::ID_PLAY);  // closes the previous room
  main.pushScene(VQSceneDef::ID_PLAY, {{"gameId", room.gameId}, {"zoneId", room.zoneId}});
}

// A player who is in another room stays there.
void RoomEntry::refuse(const std::string& reason) {
  wantedRoom_ = {};
  isInRoom_ ? newTip(reason) : leaveNow(reason);
}

// If the server doesn't reply, the player leaves anyway.
void RoomEntry::leave() {
  exitTimer_.start([this] { giveUpSeat(); }, [this] { leaveNow(""); });
}

void RoomEntry::giveUpSeat() {
  beforeLeaving();
  cmd("exit_game");
}

void RoomEntry::onExitReply(const Value& reply) {
  auto& main = mainController();
  exitTimer_.stop();
  if (!main.curZoneId) return;  // he has already left
  if (isRefused(reply)) return newTip(reply["failMsg"].toText());
  forgetRoom();
  if (sceneStack().containSceneId(VQSceneDef::ID_MATCH_SELECT) || main.isSingle())
    showRoomSelection();
  else
    main.backToHallforOriginal();
}

void RoomEntry::leaveNow(const std::string& reason) {
  if (isInRoom_ || currentRoom()) giveUpSeat();  // also if he can't return after a reconnect
  forgetRoom();
  showRoomSelection();
  if (reason.empty()) return;
  // On the current screen the toast would disappear with it, so wait for the next one.
  scheduler().cancel(toastTimer_);
  toastTimer_ = scheduler().everyFrame(this, [this, reason](double) {
    const SceneController* top = sceneStack().getTop();
    if (top && top->getSceneId() != VQSceneDef::ID_MATCH_SELECT) return;
    scheduler().cancel(toastTimer_);
    newTip(reason);
  });
}

void RoomEntry::forgetRoom() {
  exitTimer_.stop();
  mainController().curZoneId = 0;
  wantedRoom_ = mainController().nextRoom = {};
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

void RoomEntry::afterLogin() {
  if (exitTimer_.isRunning()) return leaveNow("");  // the connection was lost while he was leaving
  isInRoom_ = false;
  if (const GameRoom room = currentRoom()) wantedRoom_ = room;
  if (wantedRoom_) requestRoom();
}

void RoomEntry::abandon() {
  if (isInRoom_ && keepAlive().isLogin()) giveUpSeat();
  wantedRoom_ = {};
  isInRoom_ = false;
}

void RoomEntry::reset() {
  enterTimer_.stop();
  exitTimer_.stop();
  wantedRoom_ = requestedRoom_ = {};
  isInRoom_ = false;
}
