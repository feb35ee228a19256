// A play that reveals what a special catch has won: an octopus that trades, eggs, a wheel, dice.
// The server has decided all of it, so a play is nothing but its timeline: it runs without the
// player, faster when he taps, and settles once whatever closes it.
//   struct Wheel : BonusGame {
//     Wheel() : BonusGame("kelpora/res/plays/Wheel.csb") {}
//     bool begin() override {               // arguments() is the catch
//       if (!sector()) return false;        // nothing to show: it is settled at once
//       click("Button_start", [this] { goOn(); });
//       await(5, "Text_time", "{}s后自动开始", [this] { turn(); });
//       return true;
//     }
//     void turn() { …  at(3, [this] { removeSelf(); }); }
//   };
//   REGISTER_POPUP("popupWheel", Wheel);    // with PopupKind::Kept the back key leaves it alone
//
// And in the rule of the catch, which pays no coins itself:
//   startBonusGame("popupWheel", "wheelSign", caught.message,
//             std::make_shared<BonusPrize>(caught, coins, times, items));
#pragma once

#include "module/kelpora/script/bonus/BonusPrize.h"
#include "module/kelpora/script/popup/PopupManager.h"

class BonusGame : public ViewBase {
 public:
  void start(std::shared_ptr<BonusPrize> win);
  void removeSelf() override;

 protected:
  using ViewBase::ViewBase;
  virtual bool begin() = 0;  // false: the record has nothing that it could show

  // Plain seconds, or those of the server's clock as they change: 5 of them last 4 to 5 s.
  enum class Clock { Plain, Server };
  // The player is waited for, with the seconds left on a label ("" for none); none pass while a
  // window lies over the play, half a minute at most. Then it goes on, or as soon as he taps what
  // calls goOn(); once in any case.
  void await(int seconds, std::string_view label, std::string words, std::function<void()> next,
             Clock clock = Clock::Server);
  void goOn();
  bool isWaiting() const { return bool(next_); }
  void at(double seconds, std::function<void()> what) {
    performWithDelay(std::move(what), seconds);
  }

  // One more of a hidden part, shown in the middle of another: a sector of a wheel.
  Row addCopy(std::string_view holder, std::string_view look, size_t number) const;

  void hasSeenAll() { win_->listed = Value::list(); }  // no list need tell him
  // For a second play that goes on with it.
  std::shared_ptr<BonusPrize> handOver() { return std::move(win_); }
  // What is won is known only now.
  void takeOver(std::shared_ptr<BonusPrize> win) { win_ = std::move(win); }

 private:
  std::shared_ptr<BonusPrize> win_;
  std::function<void()> next_;
  Node* label_ = nullptr;
  int64_t covered_ = 0;  // s that windows lay over it while the player was waited for
};

bool isPlaying();  // the player: nothing lies over his play

// The own player plays. Of another's play a sign above his gun tells, as long as its effect lasts.
// While a play is open, a second win is settled at once, or waits until it is its turn.
enum class SecondPlay { Settles, Waits };
void startBonusGame(std::string_view popup, std::string_view sign, const Value& record,
                    const std::shared_ptr<BonusPrize>& win,
                    SecondPlay second = SecondPlay::Settles);
