// Another match has begun while the player is busy: he may go there at once. Whoever says nothing
// for as long as it counts down stays.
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
  int left_;
};
