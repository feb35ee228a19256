// Keeps the line to the game server alive. It opens the connection for a login, keeps the
// heartbeat, and has the player logged in again when the line was lost or the app was away for
// long. How one logs in is the lobby's business.
#pragma once

#include <functional>

#include "engine/core/Scheduler.h"
#include "module/sdk/message/Message.h"

class KeepAlive : public Object {
 public:
  KeepAlive();

  // "Connected" comes before any message, so it may send the login. "Failed" comes in its place, or
  // later when the line ends while nobody is logged in. Another connect or a disconnect ends both.
  void startConnect(std::function<void()> connected, std::function<void()> failed);
  void disconnect();
  void reConnect();  // starts the reconnect phase, unless one runs
  void sync();       // logs in again, while logged in

  void startHeartBeatTimer();  // on every successful login
  void stopHeartBeatTimer();

  // The lobby's login manager answers these.
  std::function<bool()> isLogin = [] { return false; };
  std::function<void(bool sync)> reLogin = [](bool) {};
  // A reconnect phase runs: further losses of the line do not start another.
  bool isReconnecting = false;

 private:
  void handle(const Message& message);
  void onConnection(int state);
  void onHeart();
  void expectReply();
  void onBackgroundTick();
  void onReturn(double secondsAway);

  std::function<void()> connected_, failed_;
  TimerId heartbeat_ = 0;
  // By the steady clock: a phone's wrong date must not look like a silent server.
  double lastSent_ = 0, lastReply_ = 0, leftAt_ = 0, lastCheck_ = 0;
  bool slept_ = false;  // for too long, and has not heard from the server since
};

KeepAlive& keepAlive();
