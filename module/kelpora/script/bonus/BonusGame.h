// The base class of bonus games, which reveal what a special catch has won: eggs, a wheel, dice.
// The server has already decided the result. So a bonus game is only a sequence of animations,
// which goes on without the player, and faster if he taps. Whatever closes it, the prize is paid
// once.
//   struct Wheel : BonusGame {
//     Wheel() : BonusGame("kelpora/res/plays/Wheel.csb") {}
//     bool setUp() override {               // arguments() is the message about the catch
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
//                  std::make_shared<BonusPrize>(caught, coins, multiplier, items));
#pragma once

#include "module/kelpora/script/bonus/BonusPrize.h"
#include "module/kelpora/script/utils/PopupManager.h"

class BonusGame : public ViewBase {
 public:
  void start(std::shared_ptr<BonusPrize> prize);
  void removeSelf() override;

 protected:
  using ViewBase::ViewBase;
  virtual bool setUp() = 0;  // false if the message has nothing to show

  // Local: whole seconds. Server: changes when the second of the server's clock changes, so a
  // countdown from 5 lasts 4 to 5 s.
  enum class Clock { Local, Server };
  // Waits for the player, and shows the remaining seconds on a label ("" for none). Calls
  // `afterWait` when the time is over or endWait() is called, for example by a tap, but only once.
  // While a window covers the game, the countdown stops, for at most 30 s.
  void waitForPlayer(int seconds, std::string_view labelName, std::string textTemplate,
                     std::function<void()> afterWait, Clock clock = Clock::Server);
  void endWait();
  bool isWaiting() const { return bool(afterWait_); }
  void after(double seconds, std::function<void()> action) {
    performWithDelay(std::move(action), seconds);
  }

  // Adds a visible copy of the hidden node `templateName` to the node `holderName`, for example a
  // sector to a wheel.
  Row addCopy(std::string_view holderName, std::string_view templateName, size_t index) const;

  // The game has shown all prizes, so no list follows.
  void skipPrizeList() { prize_->listedItems = Value::list(); }
  // Passes the prize on to another bonus game.
  std::shared_ptr<BonusPrize> handOverPrize() { return std::move(prize_); }
  // Sets the prize later, if it wasn't known at the start.
  void setPrize(std::shared_ptr<BonusPrize> prize) { prize_ = std::move(prize); }

 private:
  std::shared_ptr<BonusPrize> prize_;
  std::function<void()> afterWait_;
  Node* timeLabel_ = nullptr;
  int64_t coveredSeconds_ = 0;  // for which windows have stopped the countdown
};

bool isBonusGameInFront();  // whether a bonus game is open and no window covers it

// Opens the bonus game if the local player has won. For another player, shows `signEffect`
// over his gun, and pays the prize when the effect ends. `ifOpen` is for a catch while the same
// game is still open: its prize is paid immediately, or its game starts afterwards.
enum class IfSameGameOpen { PayNow, StartLater };
void startBonusGame(std::string_view popupKey, std::string_view signEffect, const Value& message,
                    const std::shared_ptr<BonusPrize>& prize,
                    IfSameGameOpen ifOpen = IfSameGameOpen::PayNow);
