#include "module/game/controller/KeepAlive.h"

#include "engine/core/Clock.h"
#include "engine/scene/Director.h"
#include "module/game/controller/MainController.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/network/ConnectManager.h"
#include "module/sdk/network/ServerConfigManager.h"
#include "module/sdk/pb/Cmd.h"

namespace {

constexpr double kHeartbeatSeconds = 15;
constexpr double kReplyTimeout = 3 * kHeartbeatSeconds;       // after that, the connection is lost
constexpr double kCheckSeconds = 30, kDisconnectDelay = 300;  // in the background

// After more than this time in the background, in seconds, the client has to log in again to get
// the current state of the game.
double maxAbsenceSeconds(int gameId) {
  if (gameId == 105 || gameId == 107) return 10;
  return gameId == 109 ? 36 : 45;
}

}  // namespace

KeepAlive::KeepAlive() {
  connectManager().listener = [this](const Message& message) { handle(message); };
  director().onBackgroundTick.connect(this, [this] { onBackgroundTick(); });
  vqsdk().onEnterBackground.connect(this, [this] {
    backgroundSince_ = steadySeconds();
    vqsdk().sendToGame("background");
  });
  vqsdk().onEnterForground.connect(this, [this](double secondsAway) { onForeground(secondsAway); });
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
    handleState(message.state);
  else
    pbManager().handle(message);
}

void KeepAlive::handleState(int state) {
  if (state == Message::Connected) {
    if (const auto connected = std::exchange(connected_, {})) connected();
  } else if (state == Message::ConnectFail) {
    disconnect();
    if (const auto failed = std::exchange(failed_, {})) failed();
  } else if (isLogin() || isReconnecting) {
    vqsdk().sendToGame("disconnect");
    if (!std::exchange(isReconnecting, true)) reConnect();
  } else if (const auto failed = std::exchange(failed_, {})) {
    failed();  // the connection was lost before the reply to the login
  }
}

void KeepAlive::startHeartBeatTimer() {
  stopHeartBeatTimer();
  lastSentAt_ = lastReplyAt_ = steadySeconds();
  sleptTooLong_ = false;
  heartbeatTimer_ = scheduler().everyFrame(this, [this](double) {
    const double secondsSinceSent = steadySeconds() - lastSentAt_ + kTimeSlack;
    // The computer slept, but the game continued on the server.
    if (secondsSinceSent >= 2 * kHeartbeatSeconds) {
      expectReply();
      sleptTooLong_ = secondsSinceSent > maxAbsenceSeconds(mainController().curGameId);
    }
    if (secondsSinceSent >= kHeartbeatSeconds) onHeart();
  });
}

void KeepAlive::stopHeartBeatTimer() { scheduler().cancel(std::exchange(heartbeatTimer_, 0)); }

void KeepAlive::onHeart() {
  lastSentAt_ = steadySeconds();
  if (vqsdk().isAppActive() && lastSentAt_ - lastReplyAt_ >= kReplyTimeout) return reConnect();
  cmd("heart", Value::record(), this, [this](const Value&) {
    lastReplyAt_ = steadySeconds();
    if (std::exchange(sleptTooLong_, false) && isLogin()) reConnect();
  });
}

// In the background no frames run. This tick sends the heartbeat instead, and closes the connection
// after a long time.
void KeepAlive::onBackgroundTick() {
  const double now = steadySeconds();
  if (vqsdk().isAppActive() || !connectManager().isConnect()) return;
  if (heartbeatTimer_ && now - lastSentAt_ >= kHeartbeatSeconds) onHeart();
  if (now - lastCheckAt_ <= kCheckSeconds) return;
  lastCheckAt_ = now;
  if (now - backgroundSince_ >= kDisconnectDelay) disconnect();
}

// Tests the connection: if the heartbeat that is sent now has no reply when the next one is due,
// the connection counts as lost. If the server has closed it, this is noticed as soon as the
// network is back.
void KeepAlive::expectReply() { lastReplyAt_ = steadySeconds() - kReplyTimeout + 1; }

// Replies that arrived in the background are only read in the next frame. So the time without a
// reply is first set back.
void KeepAlive::onForeground(double secondsAway) {
  if (heartbeatTimer_) {
    startHeartBeatTimer();
    expectReply();
    onHeart();
  }
  vqsdk().sendToGame("forground");
  if (secondsAway > maxAbsenceSeconds(mainController().curGameId))
    scheduler().after(this, 0.05, [this] { sync(); });
}
