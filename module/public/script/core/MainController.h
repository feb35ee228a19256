// Keeps the line to the game server alive and knows which game is being played. It opens the
// connection for a login, keeps the heartbeat, and has the player logged in again when the line was
// lost or the app was away for long. How one logs in is the lobby's business. It also leads the
// player into a game and out of it.
#pragma once

#include <functional>
#include <string>

#include "engine/core/Scheduler.h"
#include "engine/core/Signal.h"
#include "module/game/GameApp.h"
#include "module/sdk/message/Message.h"

class MainController : public Object {
 public:
  MainController();

  // --- The connection ---
  // One of the two is called, unless another connect or a disconnect comes first. "Connected" comes
  // before any message, so it may send the login.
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
  bool breakReconnect = false;

  // --- The game in play; 0 is the lobby ---
  int curGameId = 0, curZoneId = 0;
  struct {
    int gameId = 0, zoneId = 0;
  } recentGame;  // left without saying so, or remembered by the server
  bool isHall() const { return curGameId == 0; }
  void uninit();  // back to the login screen: no game, no phase

  // Both begin with the switch scene, which finds out whether a room or the choice of one follows.
  void startGameByName(std::string_view name);
  void startGameById(int id);  // while logged in
  // The server let the player into a room: shows it. The reply is that to enter_game.
  void handleStartGameClientMsg(const Value& reply);
  void pushScene(int sceneId, const Value& params = {});      // a screen of the game in play
  void changeToScene(int sceneId, const Value& params = {});  // back to it, if it is open
  void backToHallforOriginal();                               // from the game to the lobby
  void exitGame();  // the game ends; the caller shows something else

  // The lobby answers these, too.
  std::function<bool()> isSingle = [] { return false; };  // it offers one game only
  std::function<void()> showHall = [] {};

  // What the game in play hears from the lobby: "disconnect", "background", "push_update_grow_", …
  Signal<const std::string&, const Value&> dispatch;
  void dispatchGold(int64_t gold, int64_t playerId);  // what somebody in the room has now

 private:
  void handle(const Message& message);
  void onConnection(int state);
  void onHeart();
  void onBackgroundTick();
  void onReturn(double secondsAway);

  void start(const ProjectConfig::Game* game, const std::string& name);

  Ref<GameApp> game_;
  std::function<void()> connected_, failed_;
  TimerId heartbeat_ = 0;
  // By the steady clock: a phone's wrong date must not look like a silent server.
  double lastSent_ = 0, lastReply_ = 0, leftAt_ = 0, lastCheck_ = 0;
};

MainController& mainController();
