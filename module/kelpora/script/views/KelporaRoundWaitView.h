// While a fishing room loads, with something to learn meanwhile.
#pragma once

#include "module/game/ui/view/RoundWaitView.h"

class KelporaRoundWaitView : public RoundWaitView {
 public:
  explicit KelporaRoundWaitView(PlaySceneController& controller);
};
