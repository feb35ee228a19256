// Knows which game is being played, and leads the player into it and out of it.
#pragma once

#include <functional>
#include <string>

#include "module/game/GameApp.h"
#include "module/game/controller/RoomEntry.h"

class MainController : public Object {
 public:
  MainController();

  int curGameId = 0, curZoneId = 0;  // 0 is the lobby
  GameRoom recentGame;  // where the next way into a game leads, as the server or a page of the
                        // lobby says
  bool isHall() const { return curGameId == 0; }
  bool isPlaying(int gameId) const { return game_ && game_->def.id == gameId; }
  void uninit();  // back to the login screen: no game, no phase

  // Both begin with the switch scene, which finds out whether a room or the choice of one follows.
  void startGameByName(std::string_view name);
  void startGameById(int id);                             // while logged in
  void pushScene(int sceneId, const Value& params = {});  // a screen of the game in play
  void backToHallforOriginal();                           // from the game to the lobby
  void exitGame();  // the game ends; the caller shows something else

  // The lobby answers these.
  std::function<bool()> isSingle = [] { return false; };  // it offers one game only
  std::function<void()> showHall = [] {};

  // Tells the game in play what somebody in the room has now.
  static void dispatchGold(int64_t gold, int64_t playerId);

 private:
  void start(const ProjectConfig::Game* game, const std::string& name);

  Ref<GameApp> game_;
};

MainController& mainController();
