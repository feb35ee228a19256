// The base class of bonus games, which reveal what a special catch has won: eggs, a wheel, dice.
// The server has already decided the result. So a bonus game is only a sequence of animations,
// which goes on without the player, and faster if he taps. Whatever closes it, the prize is paid
// once.
//   struct Wheel : BonusGame {
//     Wheel() : BonusGame("kelpora/res/plays/Wheel.csb") {}
//     bool begin() override {               // arguments() is the message about the catch
//       if (!sector()) return false;        // nothing to show: the prize is paid immediately
//       click("Button_start", [this] { endWait(); });
//       waitForPlayer(5, "Text_time", "{}s后自动开始", [this] { turn(); });
//       return true;
//     }
//     void turn() { …  after(3, [this] { removeSelf(); }); }
//   };
//   REGISTER_POPUP("popupWheel", Wheel);    // PopupKind::NoBackKey: the back key doesn't close it
//
// The rule of the catch starts the game. It must not pay the coins itself:
//   startBonusGame("popupWheel", "wheelSign", caught.message,
//                  std::make_shared<BonusPrize>(caught, coins, times, items));
#pragma once

#include "module/kelpora/script/bonus/BonusPrize.h"
#include "module/kelpora/script/popup/PopupManager.h"

class BonusGame : public ViewBase {
 public:
  void start(std::shared_ptr<BonusPrize> win);
  void removeSelf() override;

 protected:
  using ViewBase::ViewBase;
  virtual bool begin() = 0;  // false if the message has nothing to show

  // Plain: whole seconds. Server: changes when the second of the server's clock changes, so a
  // countdown from 5 lasts 4 to 5 s.
  enum class Clock { Plain, Server };
  // Waits for the player, and shows the remaining seconds on a label ("" for none). Calls `next`
  // when the time is over or endWait() is called, for example by a tap, but only once. While a
  // window covers the game, the countdown stops, for at most 30 s.
  void waitForPlayer(int seconds, std::string_view label, std::string format,
                     std::function<void()> next, Clock clock = Clock::Server);
  void endWait();
  bool isWaiting() const { return bool(next_); }
  void after(double seconds, std::function<void()> action) {
    performWithDelay(std::move(action), seconds);
  }

  // Adds a visible copy of `hiddenNode` to the node `holder`, for example a sector
  // to a wheel.
  Row addCopy(std::string_view holder, std::string_view hiddenNode, size_t index) const;

  // The game has shown all prizes, so no list follows.
  void skipPrizeList() { win_->listedItems = Value::list(); }
  // Passes the prize on to another bonus game.
  std::shared_ptr<BonusPrize> takePrize() { return std::move(win_); }
  // Sets the prize later, if it wasn't known at the start.
  void setPrize(std::shared_ptr<BonusPrize> win) { win_ = std::move(win); }

 private:
  std::shared_ptr<BonusPrize> win_;
  std::function<void()> next_;
  Node* timeLabel_ = nullptr;
  int64_t coveredSeconds_ = 0;  // for which windows have stopped the countdown
};

bool isBonusGameInFront();  // whether a bonus game is open and no window covers it

// Opens the bonus game if the local player has won. For another player, shows the effect `sign`
// over his gun, and pays the prize when the effect ends. `ifOpen` is for a catch while the same
// game is still open: its prize is paid immediately, or its game starts afterwards.
enum class IfGameOpen { Settles, Waits };
void startBonusGame(std::string_view popup, std::string_view sign, const Value& record,
                    const std::shared_ptr<BonusPrize>& win,
                    IfGameOpen ifOpen = IfGameOpen::Settles);
