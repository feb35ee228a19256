// Opens and closes games, and tells which game is open.
#pragma once

#include <functional>
#include <string>

#include "module/game/GameApp.h"
#include "module/game/controller/RoomEntry.h"

class MainController : public Object {
 public:
  MainController();

  int curGameId = 0, curZoneId = 0;  // 0 in the lobby
  // The room to enter when its game is opened next. Without it, the room selection is shown. Set by
  // the server's reply to the login, or by a page of the lobby.
  GameRoom roomAfterLoading;
  bool isHall() const { return curGameId == 0; }
  bool isGameOpen(int gameId) const { return game_ && game_->def.id == gameId; }
  void uninit();  // after a logout: closes the game, and stops entering a room or reconnecting

  // Both first show a loading screen. Then follows a room or the room selection, see
  // roomAfterLoading.
  void startGameByName(std::string_view name);
  void startGameById(int id);                             // does nothing if nobody is logged in
  void pushScene(int sceneId, const Value& params = {});  // opens a screen of the open game
  void backToHallforOriginal();                           // closes the game and shows the lobby
  void exitGame();  // closes the game; the caller has to show another screen

  // Set by the lobby.
  std::function<bool()> isSingle = [] { return false; };  // whether it offers only one game
  std::function<void()> showHall = [] {};

  // Sends the new gold total of a player to the open game.
  static void dispatchGold(int64_t gold, int64_t playerId);

 private:
  void start(const ProjectConfig::Game* registeredGame, const std::string& nameOrId);

  Ref<GameApp> game_;
};

MainController& mainController();
