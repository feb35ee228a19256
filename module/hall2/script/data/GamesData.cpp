#include "module/hall2/script/data/GamesData.h"

#include "engine/core/Log.h"
#include "module/game/controller/MainController.h"

namespace {

constexpr int kComingSoonTag = 4;

const Value& findGame(const Value& games, const char* field, const Value& value) {
  static const Value none;
  for (const Value& game : games)
    if (game[field] == value) return game;
  return none;
}

// Two rooms of one game, "wrnn" and "brnn", share an entry. It gets the first one's tag, unless
// that is "coming soon".
void mergeTags(Value& wrnnGame, const Value& brnnGame, bool isBrnnFirst) {
  const Value& brnnTag = brnnGame["tag"];
  if (wrnnGame["tag"] == kComingSoonTag || (isBrnnFirst && brnnTag != kComingSoonTag))
    wrnnGame.set("tag", brnnTag);
}

}  // namespace

void GamesData::setGames(const Value& reply) {
  if (reply.has("fishGames")) fishGames_ = reply["fishGames"];
  if (reply.has("games")) storeGames(reply["games"]);
  if (!getGameInfoyId(kFishingId)) logWarn("GAMES_ACKC has no game with the gameId %d", kFishingId);
  changed();
}

void GamesData::storeGames(const Value& games) {
  const Value brnnGame = findGame(games, "gameName", "brnn");
  bool isBrnnFirst = false;
  games_ = Value::list();
  for (Value game : games) {
    if (game["gameName"] == "brnn") {
      isBrnnFirst = true;
      continue;
    }
    if (game["gameName"] == "wrnn" && brnnGame) mergeTags(game, brnnGame, isBrnnFirst);
    games_.push(game);
  }
}

const Value& GamesData::getGameInfoyId(int id) const {
  constexpr int kCardGameId = 102, kOtherCardGameId = 111;  // the same game has two ids
  const Value& game = findGame(games_, "gameId", id);
  return game.isNull() && id == kCardGameId ? findGame(games_, "gameId", kOtherCardGameId) : game;
}

bool GamesData::isFishing() { return mainController().curGameId == kFishingId; }
