// Shown if a match was ended early. A message box says why. When it is closed, the player leaves
// the room.
#pragma once

#include "module/game/ui/view/VQMatchView.h"

class ErrorExitView : public VQMatchView {
 public:
  using VQMatchView::VQMatchView;

 protected:
  void onEnter() override;
};
