// A view of the choice of rooms. Each leads back to the game's home view.
#pragma once

#include "module/kelpora/script/controller/KelporaMatchSelectSceneController.h"
#include "module/public/script/mvc/ViewBase.h"

class SelectView : public ViewBase {
 public:
  using ViewBase::ViewBase;
  virtual void back() { transferView(MatchView::Lobby); }  // the back key

 protected:
  Parts showTop();   // the way back, and what the player owns
  void pollZones();  // now, and every two minutes

  // Asks now, and again whenever the server's clock has passed a whole so many minutes, which is
  // when it counts anew, by some seconds.
  void askAtMarks(int minutes, int seconds, std::function<void()> ask);
};

// A fish of that kind, swimming around the middle of a place of that size.
void showFish(Node& place, int kind, Size room);
void showFish(Node& place, std::string_view name, Size room);
