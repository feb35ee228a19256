// The package of a game or a topic that the server offers: whether it is here and new enough, and
// the way it gets here. It brings resources; the game itself is part of the program.
#pragma once

#include <functional>
#include <string>

#include "engine/core/Object.h"
#include "engine/core/Value.h"

class GameItemManager : public Object {
 public:
  // What the package is for follows it: the game, unless somebody says otherwise.
  explicit GameItemManager(const Value& game, std::function<void()> enter = {})
      : game(game), enter_(std::move(enter)) {}

  enum class GameStatus { NORMAL, NOTOPEN, DOWNLOAD, UPDATE, MAINTAIN };
  GameStatus checkStatus() const;
  // A tap on its entry: the player is in, reads why not, or has to wait for the download.
  void onIcon(const std::function<void()>& download) const;
  std::string getIconLocal() const;

  // Downloads and installs it, and enters the game then. Everybody else has to wait for that.
  struct Steps {
    std::function<void(int percent)> progress;
    std::function<void(bool arrived)> downloaded;
    std::function<void(bool installed)> installed;
  };
  void downloadGame(Steps steps);
  void enterGame() const;

  const Value game;  // {gameId, gameName, gameOpen, major, minor, tag, gamePeople}

 private:
  std::string folder() const;

  const std::function<void()> enter_;
};
