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

GameRoom place() { return {mainController().curGameId, mainController().curZoneId}; }

}  // namespace

bool isRefused(const Value& reply) {
  return !reply["result"].toBool() && !reply["failMsg"].toText().empty();
}

// Only one request waits for its reply at a time. A room that the player chooses meanwhile is
// requested after that.
void RoomEntry::enter(GameRoom room) {
  auto& main = mainController();
  if (!main.isPlaying(room.gameId)) {  // opens the game first, which then calls enter() again
    main.recentGame = room;
    return main.startGameById(room.gameId);
  }
  const int zones = GameApp::current().def.zones;
  if (room.zoneId < 1 || (zones && room.zoneId > zones)) return turnAway("没有这个房间");
  wish_ = room;
  if (!retryTimer_.isRunning()) ask();
  showWish();
}

// Shows that the player waits. He can still choose another room, or cancel with the back key.
void RoomEntry::showWish() {
  constexpr double kSoon = 0.5;
  Scene* scene = director().getRunningScene();
  if (!scene) return;
  if (sign_) sign_->removeFromParent();
  Node& sign = blockScreen(*scene, kSoon);
  sign_ = Weak(&sign);
  sign.setTouchEnabled(false);
  sign.scheduleUpdate([this, &sign](double) {
    if (!wish_) sign.removeFromParent();
  });
  director().addKeyListener(sign, [this](Key key) {
    if (key == Key::Back) wish_ = {};
  });
}

void RoomEntry::ask() {
  retryTimer_.start(
      [this] {
        requested_ = wish_;
        if (!requested_) return retryTimer_.stop();
        if (isIn_) beforeLeaving();
        cmd("enter_game", {{"gameId", requested_.gameId}, {"zoneId", requested_.zoneId}});
      },
      [this] {
        requested_ = {};
        turnAway(kBusy);
      });
}

void RoomEntry::onEnterReply(const Value& reply) {
  const GameRoom given{int(reply["gameId"].toInt()), int(reply["zoneId"].toInt())};
  const bool isGranted = reply["result"].toBool();
  if (isGranted && requested_ && given && given != requested_)  // a reply to an earlier request
    return logWarn("ignored ENTER_GAME_ACKC with gameId %d, zoneId %d: requested were %d, %d",
                   given.gameId, given.zoneId, requested_.gameId, requested_.zoneId);
  const GameRoom room = std::exchange(requested_, {});
  retryTimer_.stop();
  if (room && room == wish_) return isGranted ? letIn(room) : turnAway(reply["failMsg"].toText());
  // The player has changed his mind, so the seat is given up.
  const bool isHere = isIn_ && (!given || given == place());
  if (isGranted && !isHere) cmd("exit_game");
  if (wish_) ask();
}

void RoomEntry::letIn(GameRoom room) {
  auto& main = mainController();
  const bool isBack = !isIn_ && room == place();
  isIn_ = true;
  scheduler().cancel(notice_);  // an earlier refusal doesn't matter any more
  wish_ = main.recentGame = {};
  main.curGameId = room.gameId;
  main.curZoneId = room.zoneId;
  if (isBack) return returned();
  sceneStack().remove(VQSceneDef::ID_PLAY);  // closes the previous room
  main.pushScene(VQSceneDef::ID_PLAY, {{"gameId", room.gameId}, {"zoneId", room.zoneId}});
}

// A player who is in another room stays there.
void RoomEntry::turnAway(const std::string& why) {
  wish_ = {};
  isIn_ ? newTip(why) : leaveNow(why);
}

// If the server doesn't reply, the player leaves anyway.
void RoomEntry::leave() {
  leaving_.start([this] { giveUpSeat(); }, [this] { leaveNow(""); });
}

void RoomEntry::giveUpSeat() {
  beforeLeaving();
  cmd("exit_game");
}

void RoomEntry::onExitReply(const Value& reply) {
  auto& main = mainController();
  leaving_.stop();
  if (!main.curZoneId) return;  // he has already left
  if (isRefused(reply)) return newTip(reply["failMsg"].toText());
  forgetRoom();
  if (sceneStack().containSceneId(VQSceneDef::ID_MATCH_SELECT) || main.isSingle())
    showChoice();
  else
    main.backToHallforOriginal();
}

void RoomEntry::leaveNow(const std::string& why) {
  if (isIn_ || place()) giveUpSeat();  // also if he can't return after a reconnect
  forgetRoom();
  showChoice();
  if (why.empty()) return;
  // On the current screen the toast would disappear with it, so wait for the next one.
  scheduler().cancel(notice_);
  notice_ = scheduler().everyFrame(this, [this, why](double) {
    const SceneController* top = sceneStack().getTop();
    if (top && top->getSceneId() != VQSceneDef::ID_MATCH_SELECT) return;
    scheduler().cancel(notice_);
    newTip(why);
  });
}

void RoomEntry::forgetRoom() {
  leaving_.stop();
  mainController().curZoneId = 0;
  wish_ = mainController().recentGame = {};
  isIn_ = false;
}

void RoomEntry::showChoice() {
  if (mainController().isHall()) return;  // the player left the game meanwhile
  if (sceneStack().containSceneId(VQSceneDef::ID_MATCH_SELECT))
    return sceneStack().removeTo(VQSceneDef::ID_MATCH_SELECT);
  sceneStack().remove(VQSceneDef::ID_PLAY);
  mainController().pushScene(VQSceneDef::ID_MATCH_SELECT);
}

// --- Called after a login, at the end of a game, and after a logout ---

void RoomEntry::afterLogin() {
  if (leaving_.isRunning()) return leaveNow("");  // the connection was lost while he was leaving
  isIn_ = false;
  if (const GameRoom room = place()) wish_ = room;
  if (wish_) ask();
}

void RoomEntry::abandon() {
  if (isIn_ && keepAlive().isLogin()) giveUpSeat();
  wish_ = {};
  isIn_ = false;
}

void RoomEntry::reset() {
  retryTimer_.stop();
  leaving_.stop();
  wish_ = requested_ = {};
  isIn_ = false;
}
