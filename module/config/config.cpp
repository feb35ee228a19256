#include "module/config/config.h"

#include "engine/file/Files.h"

Config::Config() {
  const Value settings = files().readJson("config/config.json");
  configServer = settings["CONFIG_SERVER"]["host"].toText();
  fallbackServer = settings["CONFIG_SERVER"]["fallback"].toText();
  updateKey = files().read("config/update_key.pem").value_or("");
  testServer = settings["CONFIG_SERVER"]["TEST_SERVER"].toBool();
  checkUpdates = settings["UPDATE_SERVER"]["use"].toBool();
  showSelectServer = settings["SHOW_SELECT_SERVER"].toBool();
  developerServers = settings["DEVELOPER_SERVERS"];
  showError = settings["SHOW_ERROR"].toBool();
  onlyFishGame = settings["ONLY_FISH_GAME"].toBool();
  isIdentityCheckOn = settings["INDULGE_SHOW"].toBool();
  promoterId = int(settings["PROMOTER_ID"].toInt());
  services = settings["SERVICES"];
}

Version hallVersion() { return Version::of(files().readJson("hall2/version.json")); }
