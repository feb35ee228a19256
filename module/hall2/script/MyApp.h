// The lobby: its views and the ways to open them.
#pragma once

#include "module/upgrade/script/mvc/AppBase.h"

class Hall : public AppBase {
 public:
  Hall();

  void showLogin();  // leaves whatever is played and forgets the player

  // What buttons, adverts and tasks lead to, by the name of its opener: "showShop". openers.json
  // says which view that is; the arguments are the view's.
  void open(std::string_view opener, const Value& arguments = {});

  // What the player received, {growId, value} each, over everything else. It closes by itself.
  void show_RewardList(const Value& items, std::function<void()> onClosed = {});

 private:
  const Value openers_;
};

Hall& hall();
