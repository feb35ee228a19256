// Keeps the connection to the game server alive. Connects for a login, sends the heartbeat, and
// logs the player in again if the connection was lost or if the app was in the background for long.
// The login itself is in the lobby's LoginManager.
#pragma once

#include <functional>

#include "engine/core/Scheduler.h"
#include "module/sdk/pb/ConnectManager.h"

class KeepAlive : public Object {
 public:
  KeepAlive();

  // Calls `onConnected` before any message is handled, so it can send the login. Calls `onFailed`
  // if that is impossible, or if the connection is lost before the player is logged in. After
  // disconnect() or another startConnect() neither is called.
  void startConnect(std::function<void()> onConnected, std::function<void()> onFailed);
  void disconnect();
  void reConnect();  // disconnects, and tries to log in again until the player is back
  void sync();       // if the player is logged in: logs in again to get the current state

  void startHeartBeatTimer();  // call this after each login
  void stopHeartBeatTimer();

  // After more than this time in the background, the client has to log in again to get the current
  // state of the game. Set by the MainController.
  std::function<double()> maxAbsenceSeconds = [] { return 45; };
  // Set by the LoginManager.
  std::function<bool()> isLogin = [] { return false; };
  std::function<void(bool isSync)> reLogin = [](bool) {};
  // True while the client tries to reconnect. If the connection is lost again, it doesn't start
  // anew.
  bool isReconnecting = false;

 private:
  void handleChange(ConnectManager::State state);
  void onHeart();  // sends the heartbeat
  void expectReplySoon();
  void onBackgroundTick();
  void onForeground(double secondsAway);

  std::function<void()> onConnected_, onFailed_;
  TimerId heartbeatTimer_ = 0;
  // Times of the steady clock. The date of a phone can change, and the server would seem silent.
  double lastHeartbeatAt_ = 0, lastReplyAt_ = 0, backgroundSince_ = 0, lastBackgroundCheckAt_ = 0;
  bool computerSleptTooLong_ = false;  // and the server hasn't replied since
};

KeepAlive& keepAlive();
