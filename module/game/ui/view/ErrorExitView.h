// The match is over before its time: says why, and leads out of it however the box is closed.
#pragma once

#include "module/game/ui/view/VQMatchView.h"

class ErrorExitView : public VQMatchView {
 public:
  using VQMatchView::VQMatchView;

 protected:
  void onEnter() override;
};
