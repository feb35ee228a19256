#include "module/game/controller/KeepAlive.h"

#include "engine/core/Clock.h"
#include "engine/scene/Director.h"
#include "module/game/controller/MainController.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/network/ConnectManager.h"
#include "module/sdk/network/ServerConfigManager.h"
#include "module/sdk/pb/Cmd.h"

namespace {

constexpr double kHeartbeat = 15;
constexpr double kSilence = 3 * kHeartbeat;  // the connection is lost after so long without a reply
constexpr double kCheckEvery = 30, kDropAfter = 300;  // in the background

// After more than this time in the background, in seconds, the client has to log in again to get
// the current state of the game.
double longestAbsence(int gameId) {
  if (gameId == 105 || gameId == 107) return 10;
  return gameId == 109 ? 36 : 45;
}

}  // namespace

KeepAlive::KeepAlive() {
  connectManager().listener = [this](const Message& message) { handle(message); };
  director().onBackgroundTick.connect(this, [this] { onBackgroundTick(); });
  vqsdk().onEnterBackground.connect(this, [this] {
    leftAt_ = steadySeconds();
    vqsdk().sendToGame("background");
  });
  vqsdk().onEnterForground.connect(this, [this](double away) { onReturn(away); });
}

void KeepAlive::startConnect(std::function<void()> connected, std::function<void()> failed) {
  connected_ = std::move(connected);
  failed_ = std::move(failed);
  const Value server = serverConfig().getGameServer();
  connectManager().connect({{server["ip"].toText(), int(server["port"].toInt())}});
}

void KeepAlive::disconnect() {
  stopHeartBeatTimer();
  connectManager().disconnect();
}

void KeepAlive::reConnect() {
  disconnect();
  reLogin(false);
}

void KeepAlive::sync() {
  if (!isLogin()) return;
  disconnect();
  reLogin(true);
}

void KeepAlive::handle(const Message& message) {
  if (message.state)
    onConnection(message.state);
  else
    pbManager().handle(message);
}

void KeepAlive::onConnection(int state) {
  if (state == Message::Connected) {
    if (const auto call = std::exchange(connected_, {})) call();
  } else if (state == Message::ConnectFail) {
    disconnect();
    if (const auto call = std::exchange(failed_, {})) call();
  } else if (isLogin() || isReconnecting) {
    vqsdk().sendToGame("disconnect");
    if (!std::exchange(isReconnecting, true)) reConnect();
  } else if (const auto call = std::exchange(failed_, {})) {
    call();  // the connection was lost before the reply to the login
  }
}

void KeepAlive::startHeartBeatTimer() {
  stopHeartBeatTimer();
  lastSent_ = lastReply_ = steadySeconds();
  slept_ = false;
  heartbeat_ = scheduler().everyFrame(this, [this](double) {
    const double quiet = steadySeconds() - lastSent_ + kTimeSlack;
    if (quiet >= 2 * kHeartbeat) {  // the computer slept, but the game continued on the server
      expectReply();
      slept_ = quiet > longestAbsence(mainController().curGameId);
    }
    if (quiet >= kHeartbeat) onHeart();
  });
}

void KeepAlive::stopHeartBeatTimer() { scheduler().cancel(std::exchange(heartbeat_, 0)); }

void KeepAlive::onHeart() {
  lastSent_ = steadySeconds();
  if (vqsdk().isAppActive() && lastSent_ - lastReply_ >= kSilence) return reConnect();
  cmd("heart", Value::record(), this, [this](const Value&) {
    lastReply_ = steadySeconds();
    if (std::exchange(slept_, false) && isLogin()) reConnect();
  });
}

// In the background no frames run. This tick sends the heartbeat instead, and closes the connection
// after a long time.
void KeepAlive::onBackgroundTick() {
  const double now = steadySeconds();
  if (vqsdk().isAppActive() || !connectManager().isConnect()) return;
  if (heartbeat_ && now - lastSent_ >= kHeartbeat) onHeart();
  if (now - lastCheck_ <= kCheckEvery) return;
  lastCheck_ = now;
  if (now - leftAt_ >= kDropAfter) disconnect();
}

// Tests the connection: if the heartbeat that is sent now has no reply when the next one is due,
// the connection counts as lost. If the server has closed it, this is noticed as soon as the
// network is back.
void KeepAlive::expectReply() { lastReply_ = steadySeconds() - kSilence + 1; }

// Replies that arrived in the background are only read in the next frame. So the time without a
// reply is first set back.
void KeepAlive::onReturn(double secondsAway) {
  if (heartbeat_) {
    startHeartBeatTimer();
    expectReply();
    onHeart();
  }
  vqsdk().sendToGame("forground");
  if (secondsAway > longestAbsence(mainController().curGameId))
    scheduler().after(this, 0.05, [this] { sync(); });
}
