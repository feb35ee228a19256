// Asks the player whether he wants to go to another match, which has just started. If he doesn't
// answer before the countdown ends, he stays.
#pragma once

#include "module/game/ui/dialog/AlertDialog.h"

class NewMatchDialog : public AlertDialog {
 public:
  NewMatchDialog(std::string matchName, std::function<void()> onAccepted,
                 std::function<void()> onDeclined, int countdownSeconds = 10);

 private:
  void tick();

  const std::string matchName_;
  const std::function<void()> onDeclined_;
  int secondsLeft_;
};
