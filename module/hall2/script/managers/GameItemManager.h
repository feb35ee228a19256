// The package of a game or topic that the server offers: checks whether it is installed and up to
// date, and downloads it. A package contains only resources. The code of the games is part of the
// program.
#pragma once

#include <functional>
#include <string>

#include "engine/core/Object.h"
#include "engine/core/Value.h"

class GameItemManager : public Object {
 public:
  // `onReady` is called when the package is ready. By default it starts the game.
  explicit GameItemManager(const Value& game, std::function<void()> onReady = {})
      : game(game), onReady_(std::move(onReady)) {}

  enum class GameStatus { NORMAL, NOTOPEN, DOWNLOAD, UPDATE, MAINTAIN };
  GameStatus checkStatus() const;
  // Handles a tap on the game's entry: enters the game, tells the player why he can't, or calls
  // `startDownload`.
  void onIcon(const std::function<void()>& startDownload) const;
  std::string getIconLocal() const;

  // Downloads and installs the package, then enters the game. Meanwhile most windows can't be
  // opened.
  struct Callbacks {
    std::function<void(int percent)> onProgress;
    std::function<void(bool isDownloaded)> onDownloaded;
    std::function<void(bool isInstalled)> onInstalled;
  };
  void downloadGame(Callbacks callbacks);
  void enterGame() const;  // calls `onReady`

  const Value game;  // {gameId, gameName, gameOpen, major, minor, tag, gamePeople}

 private:
  std::string folder() const;

  const std::function<void()> onReady_;
};
