#include "module/sdk/pb/KeepAlive.h"

#include "engine/core/Clock.h"
#include "engine/scene/Director.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/network/ServerConfigManager.h"
#include "module/sdk/pb/Cmd.h"

namespace {

constexpr double kHeartbeatSeconds = 15;
constexpr double kReplyTimeout = 3 * kHeartbeatSeconds;  // after that, the connection is lost
constexpr double kBackgroundCheckSeconds = 30, kBackgroundDisconnectSeconds = 300;

}  // namespace

KeepAlive::KeepAlive() {
  connectManager().stateChanged = [this](ConnectManager::State state) { handleChange(state); };
  director().onBackgroundTick.connect(this, [this] { onBackgroundTick(); });
  vqsdk().onEnterBackground.connect(this, [this] {
    backgroundSince_ = steadySeconds();
    vqsdk().sendToGame("background");
  });
  vqsdk().onEnterForground.connect(this, [this](double secondsAway) { onForeground(secondsAway); });
}

void KeepAlive::startConnect(std::function<void()> onConnected, std::function<void()> onFailed) {
  onConnected_ = std::move(onConnected);
  onFailed_ = std::move(onFailed);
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

void KeepAlive::handleChange(ConnectManager::State state) {
  if (state == ConnectManager::State::Connected) {
    if (const auto onConnected = std::exchange(onConnected_, {})) onConnected();
  } else if (state == ConnectManager::State::ConnectFail) {
    disconnect();
    if (const auto onFailed = std::exchange(onFailed_, {})) onFailed();
  } else if (isLogin() || isReconnecting) {
    vqsdk().sendToGame("disconnect");
    if (!std::exchange(isReconnecting, true)) reConnect();
  } else if (const auto onFailed = std::exchange(onFailed_, {})) {
    onFailed();  // the connection was lost before the reply to the login
  }
}

void KeepAlive::startHeartBeatTimer() {
  stopHeartBeatTimer();
  lastHeartbeatAt_ = lastReplyAt_ = steadySeconds();
  computerSleptTooLong_ = false;
  heartbeatTimer_ = scheduler().everyFrame(this, [this](double) {
    const double secondsSinceHeartbeat = steadySeconds() - lastHeartbeatAt_ + kTimeTolerance;
    // The computer slept, but the game continued on the server.
    if (secondsSinceHeartbeat >= 2 * kHeartbeatSeconds) {
      expectReplySoon();
      computerSleptTooLong_ = secondsSinceHeartbeat > maxAbsenceSeconds();
    }
    if (secondsSinceHeartbeat >= kHeartbeatSeconds) onHeart();
  });
}

void KeepAlive::stopHeartBeatTimer() { scheduler().cancel(std::exchange(heartbeatTimer_, 0)); }

void KeepAlive::onHeart() {
  lastHeartbeatAt_ = steadySeconds();
  if (vqsdk().isAppActive() && lastHeartbeatAt_ - lastReplyAt_ >= kReplyTimeout) return reConnect();
  cmd("heart", Value::record(), this, [this](const Value&) {
    lastReplyAt_ = steadySeconds();
    if (std::exchange(computerSleptTooLong_, false) && isLogin()) reConnect();
  });
}

// In the background no frames run. This tick sends the heartbeat instead, and closes the connection
// after a long time.
void KeepAlive::onBackgroundTick() {
  const double now = steadySeconds();
  if (vqsdk().isAppActive() || !connectManager().isConnect()) return;
  if (heartbeatTimer_ && now - lastHeartbeatAt_ >= kHeartbeatSeconds) onHeart();
  if (now - lastBackgroundCheckAt_ <= kBackgroundCheckSeconds) return;
  lastBackgroundCheckAt_ = now;
  if (now - backgroundSince_ >= kBackgroundDisconnectSeconds) disconnect();
}

// Tests the connection: if the heartbeat that is sent now has no reply when the next one is due,
// the connection counts as lost. If the server has closed it, this is noticed as soon as the
// network is back.
void KeepAlive::expectReplySoon() { lastReplyAt_ = steadySeconds() - kReplyTimeout + 1; }

// Replies that arrived in the background are only read in the next frame. So the time without a
// reply is first set back.
void KeepAlive::onForeground(double secondsAway) {
  if (heartbeatTimer_) {
    startHeartBeatTimer();
    expectReplySoon();
    onHeart();
  }
  vqsdk().sendToGame("forground");
  if (secondsAway > maxAbsenceSeconds()) scheduler().after(this, 0.05, [this] { sync(); });
}
