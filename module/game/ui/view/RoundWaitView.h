// Shown while a room loads: a picture and the progress. A game can have its own layout. In it,
// LoadingBar_progress and Text_progress are optional.
#pragma once

#include <string>

#include "module/game/ui/view/VQMatchView.h"

class RoundWaitView : public VQMatchView {
 public:
  explicit RoundWaitView(PlaySceneController& controller,
                         std::string_view layoutPath = "game/res/RoundWait.csb");

  void showProgress(int percent) override;

 protected:
  Node& layout() const { return layout_; }

 private:
  Node& layout_;
};
