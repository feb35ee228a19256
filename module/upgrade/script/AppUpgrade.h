// The application that runs first, and leads to the lobby.
#pragma once

#include "module/upgrade/script/mvc/AppBase.h"

class AppUpgrade : public AppBase {
 public:
  AppUpgrade()
      : AppBase({.viewsRoots = {"upgrade.script.views", "upgradelock.script.views"},
                 .defaultSceneName = "UpgradeView",
                 .gamename = "upgrade"}) {}
};

AppUpgrade& appUpgrade();
