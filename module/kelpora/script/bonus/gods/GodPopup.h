// The window for the games of the gods. Each god has its own game: a layout, and a file in this
// folder. The server has already decided the result. At the end the player collects his prizes.
//   struct WineGod : GodGame {
//     using GodGame::GodGame;
//     bool setUp() override {
//       popup.waitForTap("砸开", "{}秒后自动砸开", [this] { smash(); });
//       return true;
//     }
//     void smash() { …  popup.offerPrizes(); }
//   };
//   const bool isGameAdded = addGodGame<WineGod>(5, "kelpora/res/plays/gods/Wine.csb");
//
// These names in a game's layout have a meaning: Text_paoBei, Text_beiLv and Text_jiFenCount are
// filled with the cannon level, the multiplier and the score. offerPrizes() hides Panel_before and
// shows Panel_result.
#pragma once

#include "module/kelpora/script/bonus/BonusGame.h"

class GodPopup;

class GodGame : protected Parts {
 public:
  GodGame(GodPopup& popup, Node& layout) : Parts(layout), popup(popup) {}
  virtual ~GodGame() = default;
  virtual bool setUp() = 0;  // false if the message has nothing to show

 protected:
  GodPopup& popup;
};

class GodPopup : public BonusGame {
 public:
  GodPopup() : BonusGame("kelpora/res/plays/gods/God.csb") {}

  // All that the god gives.
  const Value& totalAward() const { return arguments()["godTotalAward"]; }
  // What the game shows of it.
  const Value& gameResult() const { return arguments()["godTypeAward"]; }
  Value gamePrizes() const { return itemsOf(gameResult()["growId"], gameResult()["growCnt"]); }
  // Waits until the player presses the window's button or the time is over, then calls `afterWait`.
  // With an empty caption the button is disabled: the game needs another control that calls
  // endWait().
  void waitForTap(std::string_view caption, std::string countdownFormat,
                  std::function<void()> afterWait);
  void offerPrizes();
  using BonusGame::after, BonusGame::endWait;

 protected:
  bool setUp() override;

 private:
  void setButtonAndWait(int seconds, std::string_view caption, std::string countdownFormat,
                        std::function<void()> afterWait);

  std::unique_ptr<GodGame> game_;
};

using MakeGodGame = std::function<std::unique_ptr<GodGame>(GodPopup&, Node&)>;
bool addGodGame(int godId, std::string layoutPath, MakeGodGame makeGame);
template <class Game>
bool addGodGame(int godId, std::string layoutPath) {
  return addGodGame(godId, std::move(layoutPath), [](GodPopup& popup, Node& layout) {
    return std::make_unique<Game>(popup, layout);
  });
}
