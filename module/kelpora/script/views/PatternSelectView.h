// The fishing game's home view: its modes, the way straight into a room, and what the lobby offers.
// It has three styles, a layout each, see KelporaUI. Who plays nothing else never sees the lobby,
// and is told here what there is to tell after a login.
#pragma once

#include "module/kelpora/script/views/SelectView.h"

class PatternSelectView : public SelectView {
 public:
  PatternSelectView();

  void back() override;       // to the lobby
  void showFirstEnterFish();  // leads a newcomer into his first room

 private:
  void onCreate() override;
  void fillModes();
  void refreshModes();
  void fillLeft();
  void fillRight();
  void fillMore();
  void tap(const Parts& parts, std::string_view button, std::function<void()> act) const;
  void play();

  Parts left_{static_cast<Node&>(*this)},
      right_ = left_;  // bars that keep to their side of the screen
  Ref<Action> first_;  // a newcomer's way in begins by itself
};
