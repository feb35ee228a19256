// Asks the player whether he wants to go to another match, which has just started. If he doesn't
// answer before the countdown ends, he stays.
#pragma once

#include "module/game/ui/dialog/AlertDialog.h"

class NewMatchDialog : public AlertDialog {
 public:
  NewMatchDialog(std::string name, std::function<void()> go, std::function<void()> stay,
                 int seconds = 10);

 private:
  void tick();

  const std::string name_;
  const std::function<void()> stay_;
  int secondsLeft_;
};
