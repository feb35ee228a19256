// A page with a show: lots are drawn, fish fight, fireworks go up. The show plays first, then the
// player sees what it has brought, though he may have left the page meanwhile. Another one has to
// wait, and what moves in it may not be filled again until it is over: isPlaying() tells.
#pragma once

#include "module/hall2/script/component/HeldPrizes.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

class RevealPage : public ActivityPage {
 protected:
  using ActivityPage::ActivityPage;

  struct Reveal {
    std::function<double(const Value& reply)> play;     // begins the show, says how long it takes
    Change now = {};                                    // what the record says from then on
    std::function<void(const Value& reply)> then = {};  // when it is over
    Value price = {};  // of things that the player owns elsewhere, too
    std::function<Value(const Value& reply)> won = wonItems;
    std::function<void(const Value& reply)> tell = {};  // in place of the list of rewards
    bool holds = true;                                  // the whole window takes no taps meanwhile
  };
  // Refused, the record is out of date and asked for again.
  void askAndReveal(const char* request, const Value& record, const Reveal& reveal);
  bool isPlaying() const { return bool(shown_); }

 private:
  void begin(const Reveal& reveal, const Value& reply, const HeldPrizes& won);

  HeldPrizes shown_;
};
