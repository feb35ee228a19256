/*
 * Decides for each menu entry whether it is shown: the switches, read once at construction, come
 * first, then fixed rules for a few entries.
 */
#include "module/game/others/DynamicDisplayManager.h"

#include "engine/file/Files.h"
#include "module/sdk/util/Util.h"
#include "module/sdk/util/VQInterface.h"

DynamicDisplayManager::DynamicDisplayManager(int gameId)
    : switches_(files().readJson("data/" + std::to_string(gameId) + "_DynamicDisplayConfig.lua")) {}

bool DynamicDisplayManager::canDisplay(int menuEntry) const {
  const std::string& platform = host().facts.platform;
  // A missing switch counts as 1, so the entry goes on to the rules below.
  if (switches_[std::to_string(menuEntry)].toInt(1) == 0) return false;
  switch (menuEntry) {
    case SHOUT:
    case FEEDBACK:
      return false;
    case SHARE:
      return platform != "ios" || util().supportFunction("shareSimpleVer");
    case VQLIVE:
      return platform == "android" && vqInterface().call("getVersion").toInt() >= 6;
  }
  return true;
}
