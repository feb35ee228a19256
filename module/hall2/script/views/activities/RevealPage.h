// A page that draws lots: its show plays first, then the player sees what he won, though he may
// have left the page meanwhile.
#pragma once

#include "module/hall2/script/views/activities/ActivityPage.h"

class RevealPage : public ActivityPage {
 protected:
  using ActivityPage::ActivityPage;

  struct Reveal {
    std::function<double(const Value& reply)> play;  // begins the show, says how long it takes
    Change then;                                     // when it is over; without one, asks again
    std::function<Value(const Value& reply)> won = wonItems;
  };
  void draw(const char* request, const Value& record, const Reveal& reveal);

 private:
  bool isPlaying_ = false;
};
