// A god that was caught plays with the player: each has a game of his own, a layout and a file
// beside this one. What it will show is decided, and in the end the player collects.
//   struct WineGod : GodGame {
//     using GodGame::GodGame;
//     bool begin() override {
//       god.offer("砸开", "{}秒后自动砸开", [this] { smash(); });
//       return true;
//     }
//     void smash() { …  god.collect(); }
//   };
//   const bool wine = addGodGame<WineGod>(5, "kelpora/res/plays/gods/Wine.csb");
// In its layout, texts of what the god gives are filled by their names: Text_paoBei, Text_beiLv,
// Text_jiFenCount. Panel_before gives way to Panel_result when the player may collect.
#pragma once

#include "module/kelpora/script/bonus/BonusGame.h"

class GodPopup;

class GodGame : protected Parts {
 public:
  GodGame(GodPopup& god, Node& layout) : Parts(layout), god(god) {}
  virtual ~GodGame() = default;
  virtual bool begin() = 0;  // false: the record has nothing that it could show

 protected:
  GodPopup& god;
};

class GodPopup : public BonusGame {
 public:
  GodPopup() : BonusGame("kelpora/res/plays/gods/God.csb") {}

  const Value& total() const { return arguments()["godTotalAward"]; }  // all that he gives
  const Value& shown() const { return arguments()["godTypeAward"]; }   // what the game shows of it
  Value prizes() const { return itemsOf(shown()["growId"], shown()["growCnt"]); }
  // The god's button begins, or the time that runs out. Without a caption the game has a way of its
  // own, which calls goOn().
  void offer(std::string_view caption, std::string words, std::function<void()> begin);
  void collect();
  using BonusGame::at, BonusGame::goOn;

 protected:
  bool begin() override;

 private:
  void wait(int seconds, std::string_view caption, std::string words, std::function<void()> next);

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
