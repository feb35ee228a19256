// The base class of the views where the player chooses a room. The back key leads to the game's
// home view.
#pragma once

#include "module/kelpora/script/controller/KelporaMatchSelectSceneController.h"
#include "module/public/script/mvc/ViewBase.h"

class SelectView : public ViewBase {
 public:
  using ViewBase::ViewBase;
  virtual void back() { transferView(MatchView::Home); }  // the back key

 protected:
  Parts showTop();   // the back button, and the player's coins
  void pollZones();  // requests the zones now and every two minutes

  // Calls `ask` now, and again whenever the server's time is so many seconds after a multiple of
  // the minutes. At these multiples the server calculates new values.
  void requestAtMarks(int minutes, int seconds, std::function<void()> ask);
};

// Shows a moving fish of this kind, centred at `place` and scaled to the size `room`.
void showFish(Node& place, int kind, Size room);
void showFish(Node& place, std::string_view name, Size room);
