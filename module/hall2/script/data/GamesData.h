// The games that the server offers: {gameId, gameName, gameType, gameOpen, gamePeople, major,
// minor, tag} each. The tag is 0 for none, 1 new, 2 hot, 3 updated, 4 coming soon.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class GamesData : public Object {
 public:
  Signal<> changed;

  void setGames(const Value& reply);
  const Value& getGames() const { return games_; }
  const Value& getFishGames() const { return fishGames_; }  // small games in the fishing game
  bool isSingle() const { return games_.size() == 1; }      // the lobby isn't needed

  const Value& getGameInfoyId(int id) const;  // null if it isn't offered
  static constexpr int kFishingId = 100;      // the id of the fishing game
  static bool isFishing();                    // it is the current game

  void resetData() { games_ = fishGames_ = {}; }

 private:
  void storeGames(const Value& games);

  Value games_, fishGames_;
};
