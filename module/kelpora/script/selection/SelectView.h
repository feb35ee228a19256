// The base class of the views where the player chooses a room. The back key leads to the game's
// home view.
#pragma once

#include "module/kelpora/script/selection/KelporaMatchSelectSceneController.h"
#include "module/public/script/mvc/ViewBase.h"

class SelectView : public ViewBase {
 public:
  using ViewBase::ViewBase;
  virtual void back() { transferView(SelectionPage::Home); }  // the back key

 protected:
  Parts addTopBar();  // the back button, and the player's coins
  void pollZones();   // requests the zones now and every two minutes

  // Calls `request` now, and again whenever the server's time is so many seconds after a multiple
  // of the minutes. At these multiples the server calculates new values.
  void requestEveryMinutes(int minutes, int delaySeconds, std::function<void()> request);
};
