// The loading screen of a fishing room, with a tip.
#pragma once

#include "module/game/ui/view/RoundWaitView.h"

class KelporaRoundWaitView : public RoundWaitView {
 public:
  explicit KelporaRoundWaitView(PlaySceneController& controller);
};
