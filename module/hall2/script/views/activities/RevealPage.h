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
    std::function<double(const Value& reply)> play;  // starts the animation, returns its seconds
    Change change = {};                              // changes the record immediately
    std::function<void(const Value& reply)> ended = {};  // called after the animation
    Value price = {};  // the price, if it is in items of the player
    std::function<Value(const Value& reply)> prizes = wonItems;
    std::function<void(const Value& reply)> showPrizes = {};  // shows the prizes, instead of a list
    bool blocksTaps = true;  // blocks taps in the whole window meanwhile
  };
  // If the server refuses, the record is out of date and is loaded again.
  void askAndReveal(const char* request, const Value& record, const Reveal& reveal);
  bool isPlaying() const { return bool(heldPrizes_); }

 private:
  void startAnimation(const Reveal& reveal, const Value& reply, const HeldPrizes& heldPrizes);

  HeldPrizes heldPrizes_;
};
