// Knows which game is being played, and leads the player into it and out of it.
#pragma once

#include <functional>
#include <string>

#include "engine/core/Signal.h"
#include "module/game/GameApp.h"

class MainController : public Object {
 public:
  MainController();

  int curGameId = 0, curZoneId = 0;  // 0 is the lobby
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

  // The lobby answers these.
  std::function<bool()> isSingle = [] { return false; };  // it offers one game only
  std::function<void()> showHall = [] {};

  // What the game in play hears from the lobby: "disconnect", "background", "push_update_grow_", …
  Signal<const std::string&, const Value&> dispatch;
  void dispatchGold(int64_t gold, int64_t playerId);  // what somebody in the room has now

 private:
  void start(const ProjectConfig::Game* game, const std::string& name);

  Ref<GameApp> game_;
};

MainController& mainController();
