// The window for the games of the gods. Each god has its own game: a layout, and a file in this
// folder. The server has already decided the result. At the end the player collects his prizes.
//   struct WineGod : GodGame {
//     using GodGame::GodGame;
//     bool begin() override {
//       god.offer("砸开", "{}秒后自动砸开", [this] { smash(); });
//       return true;
//     }
//     void smash() { …  god.collect(); }
//   };
//   const bool wine = addGodGame<WineGod>(5, "kelpora/res/plays/gods/Wine.csb");
//
// These names in a game's layout have a meaning: Text_paoBei, Text_beiLv and Text_jiFenCount are
// filled with the cannon level, the multiplier and the score. collect() hides Panel_before and
// shows Panel_result.
#pragma once

#include "module/kelpora/script/bonus/BonusGame.h"

class GodPopup;

class GodGame : protected Parts {
 public:
  GodGame(GodPopup& god, Node& layout) : Parts(layout), god(god) {}
  virtual ~GodGame() = default;
  virtual bool begin() = 0;  // false if the message has nothing to show

 protected:
  GodPopup& god;
};

class GodPopup : public BonusGame {
 public:
  GodPopup() : BonusGame("kelpora/res/plays/gods/God.csb") {}

  const Value& total() const { return arguments()["godTotalAward"]; }  // all that the god gives
  // What the game shows of it.
  const Value& gameResult() const { return arguments()["godTypeAward"]; }
  Value prizes() const { return itemsOf(gameResult()["growId"], gameResult()["growCnt"]); }
  // Waits until the player presses the window's button or the time is over, then calls `begin`.
  // With an empty caption the button is disabled: the game needs another control that calls
  // endWait().
  void offer(std::string_view caption, std::string format, std::function<void()> begin);
  void collect();
  using BonusGame::after, BonusGame::endWait;

 protected:
  bool begin() override;

 private:
  void wait(int seconds, std::string_view caption, std::string format, std::function<void()> next);

  std::unique_ptr<GodGame> game_;
};

using MakeGodGame = std::function<std::unique_ptr<GodGame>(GodPopup&, Node&)>;
bool addGodGame(int god, std::string layout, MakeGodGame make);
template <class Game>
bool addGodGame(int god, std::string layout) {
  return addGodGame(god, std::move(layout), [](GodPopup& god, Node& layout) {
    return std::make_unique<Game>(god, layout);
  });
}
