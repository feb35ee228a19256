// The start-up application: it checks for updates, loads resources, and then opens the lobby. It
// can also show an error message at any time.
#pragma once

#include <functional>
#include <vector>

#include "module/public/script/mvc/AppBase.h"

class AppUpgrade : public AppBase {
 public:
  AppUpgrade() : AppBase({.defaultSceneName = "UpgradeView", .gamename = "upgrade"}) {}

  std::vector<std::function<void()>> loadingSteps;  // run one per frame, with a progress bar
  std::function<void()> showLobby;                  // called when everything is loaded

  // Shows an error message on top of everything else. Replaces the previous one.
  void showErr(const std::string& text) {
    removeView("ErrorView");
    addView("ErrorView", {{"text", text}}, nullptr, 9999);
  }
};

AppUpgrade& appUpgrade();
