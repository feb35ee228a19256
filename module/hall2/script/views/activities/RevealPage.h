// Base class of pages with an animation that reveals what the player has won: prize draws, fights
// of fish, fireworks. After the animation he sees the prizes, even if he has left the page. Until
// it ends, no other one can start, and moving parts must not be filled again: see isAnimating().
#pragma once

#include "module/hall2/script/component/HeldBackPrizes.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

class RevealPage : public ActivityPage {
 protected:
  using ActivityPage::ActivityPage;

  struct Reveal {
    // Starts the animation, returns its seconds.
    std::function<double(const Value& reply)> playAndGetSeconds;
    RecordChange applyChange = {};  // changes the record before the animation
    std::function<void(const Value& reply)> onEnded = {};  // called after the animation
    Value price = {};  // the price, if it is in items of the player
    std::function<Value(const Value& reply)> getPrizes = wonItems;
    std::function<void(const Value& reply)> showPrizes = {};  // shows the prizes, instead of a list
    bool blocksTaps = true;  // in the whole window, during the animation
  };
  // If the server refuses, the record is out of date and is loaded again.
  void requestAndReveal(const char* request, const Value& requestFields, const Reveal& reveal);
  bool isAnimating() const { return bool(heldBackPrizes_); }

 private:
  void startAnimation(const Reveal& reveal, const Value& reply,
                      const HeldBackPrizes& heldBackPrizes);

  HeldBackPrizes heldBackPrizes_;
};
