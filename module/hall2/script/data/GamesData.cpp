#include "module/hall2/script/data/GamesData.h"

#include "engine/core/Log.h"
#include "module/game/controller/MainController.h"

namespace {

constexpr int kSoon = 4;

const Value& find(const Value& games, const char* field, const Value& value) {
  static const Value none;
  for (const Value& game : games)
    if (game[field] == value) return game;
  return none;
}

// Two rooms of one game share an entry. It gets the first one's tag, unless that is "coming soon".
void join(Value& wrnn, const Value& brnn, bool brnnFirst) {
  const Value& other = brnn["tag"];
  if (wrnn["tag"] == kSoon || (brnnFirst && other != kSoon)) wrnn.set("tag", other);
}

}  // namespace

void GamesData::setGames(const Value& reply) {
  if (reply.has("fishGames")) fishGames_ = reply["fishGames"];
  if (reply.has("games")) store(reply["games"]);
  if (!getGameInfoyId(kFishing)) logWarn("GAMES_ACKC has no game with the gameId %d", kFishing);
  changed();
}

void GamesData::store(const Value& all) {
  const Value brnn = find(all, "gameName", "brnn");
  bool brnnFirst = false;
  games_ = Value::list();
  for (Value game : all) {
    if (game["gameName"] == "brnn") {
      brnnFirst = true;
      continue;
    }
    if (game["gameName"] == "wrnn" && brnn) join(game, brnn, brnnFirst);
    games_.push(game);
  }
}

const Value& GamesData::getGameInfoyId(int id) const {
  constexpr int kCards = 102, kCardsToo = 111;  // the same game has two ids
  const Value& game = find(games_, "gameId", id);
  return game.isNull() && id == kCards ? find(games_, "gameId", kCardsToo) : game;
}

bool GamesData::isFishing() { return mainController().curGameId == kFishing; }
