/*
 * Ties together the connection to the server, the current game and the app's way to the background
 * and back. All that arrives goes through handle(), which separates changes of the connection from
 * messages. A lost line leads to reConnect(), and the heartbeat finds a line that has merely gone
 * silent. Starting a game sets game_, by which pushScene() finds the screens, and exitGame()
 * clears it again.
 */
#include "module/public/script/core/MainController.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "host/Host.h"
#include "module/game/def/Grow.h"
#include "module/game/def/VQSceneDef.h"
#include "module/public/script/pb/Cmd.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/network/ConnectManager.h"
#include "module/sdk/scenestack/SceneStack.h"
#include "module/sdk/util/Util.h"
#include "module/sdk/util/VQInterface.h"
#include "module/upgrade/script/managers/ServerConfigManager.h"

namespace {

constexpr double kHeartbeat = 15;
constexpr double kSilence = 3 * kHeartbeat;  // without a reply for so long, the line is dead
constexpr double kCheckEvery = 30, kDropAfter = 300;  // in the background

// Longer away than this, and the client is out of step with the game it shows.
double longestAbsence(int gameId) {
  // Without a game the id is 0, which gives 45 s.
  if (gameId == 105 || gameId == 107) return 10;
  return gameId == 109 ? 36 : 45;
}

}  // namespace

MainController::MainController() {
  connectManager().listener = [this](const Message& message) { handle(message); };
  host().backgroundTick.connect(this, [this] { onBackgroundTick(); });
  vqsdk().onEnterBackground.connect(this, [this] {
    // onBackgroundTick() measures the absence from here.
    leftAt_ = steadySeconds();
    dispatch("background", {});
  });
  vqsdk().onEnterForground.connect(this, [this](double away) { onReturn(away); });
  util().delUnuseTempZip();
}

void MainController::startConnect(std::function<void()> connected, std::function<void()> failed) {
  connected_ = std::move(connected);
  failed_ = std::move(failed);
  const Value server = serverConfig().getGameServer();
  connectManager().connect({{server["ip"].toText(), int(server["port"].toInt())}});
}

void MainController::disconnect() {
  stopHeartBeatTimer();
  connectManager().disconnect();
}

void MainController::reConnect() {
  disconnect();
  reLogin(false);
}

void MainController::sync() {
  // Without a login there is nothing to bring up to date. Unlike reConnect(), this passes true to
  // reLogin().
  if (!isLogin()) return;
  disconnect();
  reLogin(true);
}

void MainController::uninit() {
  exitGame();
  recentGame = {};
  breakReconnect = false;
}

// --- Into a game and out of it ---

void MainController::startGameByName(std::string_view name) {
  start(ProjectConfig::find(name), std::string(name));
}

void MainController::startGameById(int id) {
  if (isLogin()) start(ProjectConfig::find(id), std::to_string(id));
}

void MainController::start(const ProjectConfig::Game* game, const std::string& name) {
  // Checked first, so that an unknown game leaves the current one running.
  if (!game) return newTip("无此游戏：" + name);
  // Must come before the new values are set, because it resets curGameId and game_.
  exitGame();
  curGameId = game->def.id;
  game_ = game->make(game->def);
  vqInterface().call("keepScreenOn", {{"flag", true}});
  pushScene(VQSceneDef::ID_SWITCH_TO_GAME);
}

// With a game running, its play screen is opened at once. Otherwise the reply is kept in
// recentGame and the game is started first.
void MainController::handleStartGameClientMsg(const Value& reply) {
  if (!game_) {  // asked for from the lobby: the way there is the usual one
    recentGame = {int(reply["gameId"].toInt()), int(reply["zoneId"].toInt())};
    return startGameById(recentGame.gameId);
  }
  recentGame = {};
  sceneStack().remove(VQSceneDef::ID_PLAY);  // from one room into the next
  pushScene(VQSceneDef::ID_PLAY, {{"gameId", reply["gameId"]}, {"zoneId", reply["zoneId"]}});
}

void MainController::pushScene(int sceneId, const Value& params) {
  // Without a game, only the shared screens can be found.
  const int game = game_ ? game_->def.id : SceneRegistry::kShared;
  const SceneParts parts = SceneRegistry::find(game, sceneId);
  if (parts.controller && parts.scene) return sceneStack().push(sceneId, parts, params);
  logError("game %d has no screen %d", game, sceneId);
}

void MainController::changeToScene(int sceneId, const Value& params) {
  // A screen that is already on the stack is uncovered, not pushed a second time.
  if (sceneStack().containSceneId(sceneId)) return sceneStack().removeTo(sceneId);
  pushScene(sceneId, params);
}

void MainController::backToHallforOriginal() {
  exitGame();
  showHall();
}

void MainController::exitGame() {
  if (game_) {
    sceneStack().removeToHall();
    // Needs the game's id, so it must come before game_ is cleared.
    pbManager().removePBMsg(game_->def.id);
    game_ = nullptr;
    vqInterface().call("keepScreenOn", {{"flag", false}});
  }
  curGameId = curZoneId = 0;
}

void MainController::dispatchGold(int64_t gold, int64_t playerId) {
  dispatch("push_update_grow_",
           {{"gold", gold},
            {"playerId", playerId},
            {"growList", Value::list({{{"growId", Grow::GOLD}, {"value", gold}}})},
            {"isUpdateGold", true}});
}

void MainController::handle(const Message& message) {
  // A message with a state of 0 is an ordinary one for pbManager().
  if (message.state)
    onConnection(message.state);
  else
    pbManager().handle(message);
}

void MainController::onConnection(int state) {
  if (state == Message::Connected) {
    // The callback is taken out before the call, so it runs at most once and may itself call
    // startConnect().
    if (const auto call = std::exchange(connected_, {})) call();
  } else if (state == Message::ConnectFail) {
    disconnect();
    if (const auto call = std::exchange(failed_, {})) call();
  } else if (isLogin() || breakReconnect) {
    dispatch("disconnect", {});
    // The flag is set at the first loss. While it stays set, further losses are only announced and
    // don't start another reConnect().
    if (!std::exchange(breakReconnect, true)) reConnect();
  }
}

void MainController::startHeartBeatTimer() {
  stopHeartBeatTimer();
  // Counts the silence from now, not from a reply on an earlier connection.
  lastSent_ = lastReply_ = steadySeconds();
  heartbeat_ = scheduler().every(this, kHeartbeat, [this] { onHeart(); });
}

// 0 means that no heartbeat runs; onBackgroundTick() relies on this.
void MainController::stopHeartBeatTimer() { scheduler().cancel(std::exchange(heartbeat_, 0)); }

void MainController::onHeart() {
  lastSent_ = steadySeconds();
  // If no reply has come since the start, the beats at 15 and 30 s are still sent, and the one at
  // 45 s reconnects instead. In the background, silence doesn't count and the beat is sent.
  if (vqsdk().isAppActive() && lastSent_ - lastReply_ >= kSilence) return reConnect();
  cmd("heart", Value::record(), this, [this](const Value&) { lastReply_ = steadySeconds(); });
}

// No frame runs in the background, so the host's tick keeps the heartbeat and ends a long absence.
void MainController::onBackgroundTick() {
  const double now = steadySeconds();
  if (vqsdk().isAppActive() || !connectManager().isConnect()) return;
  // onHeart() renews lastSent_, so the ticks send a beat at most every 15 s, however often they
  // come.
  if (heartbeat_ && now - lastSent_ >= kHeartbeat) onHeart();
  // The absence is looked at only every 30 s or so, so the line may be dropped that much later
  // than after 300 s.
  if (now - lastCheck_ <= kCheckEvery) return;
  lastCheck_ = now;
  if (now - leftAt_ >= kDropAfter) disconnect();
}

void MainController::onReturn(double secondsAway) {
  // With the last reply 10 s before leaving and 100 s away, the silence counts as 10 s. As 110 s
  // it would exceed kSilence and cause a needless reconnect.
  lastReply_ += secondsAway;  // replies that came meanwhile are read in the next frame
  dispatch("forground", {});
  // In game 109, 36 s away changes nothing, while 37 s leads to sync().
  if (secondsAway > longestAbsence(curGameId)) scheduler().after(this, 0.05, [this] { sync(); });
}
