// The application that runs first, and leads to the lobby. It also shows errors, at any time.
#pragma once

#include "module/upgrade/script/mvc/AppBase.h"

class AppUpgrade : public AppBase {
 public:
  AppUpgrade()
      : AppBase({.viewsRoots = {"upgrade.script.views", "upgradelock.script.views"},
                 .defaultSceneName = "UpgradeView",
                 .gamename = "upgrade"}) {}

  // Over everything else; the next one takes its place.
  void showErr(const std::string& text) {
    removeView("ErrorView");
    addView("ErrorView", {{"text", text}}, nullptr, 9999);
  }
};

AppUpgrade& appUpgrade();
