// The application that runs first, and leads to the lobby. It also shows errors, at any time.
#pragma once

#include <functional>
#include <vector>

#include "module/public/script/mvc/AppBase.h"

class AppUpgrade : public AppBase {
 public:
  AppUpgrade() : AppBase({.defaultSceneName = "UpgradeView", .gamename = "upgrade"}) {}

  std::vector<std::function<void()>> loadingSteps;  // one a frame, behind the progress bar
  std::function<void()> showLobby;                  // once all is there

  // Over everything else; the next one takes its place.
  void showErr(const std::string& text) {
    removeView("ErrorView");
    addView("ErrorView", {{"text", text}}, nullptr, 9999);
  }
};

AppUpgrade& appUpgrade();
