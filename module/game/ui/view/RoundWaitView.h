// Until the room can be played in: a picture, and how far the room has loaded. A game may bring a
// layout of its own; it shows what is there of LoadingBar_progress and Text_progress.
#pragma once

#include <string>

#include "module/game/ui/view/VQMatchView.h"

class RoundWaitView : public VQMatchView {
 public:
  explicit RoundWaitView(PlaySceneController& controller,
                         std::string_view layout = "game/res/RoundWait.csb");

  void showProgress(int percent) override;

 protected:
  Node& layout() const { return layout_; }

 private:
  Node& layout_;
};
