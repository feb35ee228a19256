// Base class of pages with an animation that reveals what the player has won: prize draws, fights
// of fish, fireworks. After the animation he sees the prizes, even if he has left the page. Until
// it ends, no other one can start, and moving parts must not be filled again: see isPlaying().
#pragma once

#include "module/hall2/script/component/HeldPrizes.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

class RevealPage : public ActivityPage {
 protected:
  using ActivityPage::ActivityPage;

  struct Reveal {
    std::function<double(const Value& reply)> play;     // starts the animation, returns its seconds
    Change now = {};                                    // changes the record immediately
    std::function<void(const Value& reply)> then = {};  // called after the animation
    Value price = {};  // the price, if it is in items of the player
    std::function<Value(const Value& reply)> won = wonItems;
    std::function<void(const Value& reply)> showPrizes = {};  // shows the prizes, instead of a list
    bool holds = true;  // blocks taps in the whole window meanwhile
  };
  // If the server refuses, the record is out of date and is loaded again.
  void askAndReveal(const char* request, const Value& record, const Reveal& reveal);
  bool isPlaying() const { return bool(shown_); }

 private:
  void begin(const Reveal& reveal, const Value& reply, const HeldPrizes& won);

  HeldPrizes shown_;
};
