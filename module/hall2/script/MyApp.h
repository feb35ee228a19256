// The lobby: its views and the ways to open them.
#pragma once

#include "module/upgrade/script/mvc/AppBase.h"

class Hall : public AppBase {
 public:
  Hall();

  void showLogin();  // leaves whatever is played and forgets the player

  // What the player received, {growId, value} each, over everything else. It closes by itself.
  void show_RewardList(const Value& items, std::function<void()> onClosed = {});
};

Hall& hall();
