/*
 * Reads the settings once, when the Config object is created, but the lobby's version on each call
 * of hallVersion().
 */
#include "module/config/config.h"

#include "engine/file/Files.h"

Config::Config() {
  const Value settings = files().readJson("config/config.json");
  configServerAddress = settings["CONFIG_SERVER"]["host"].toText();
  fallbackServerAddress = settings["CONFIG_SERVER"]["fallback"].toText();
  // Without the key file this is empty, and canUpdate() is false even if the update check is on.
  publicUpdateKey = files().read("config/update_key.pem").value_or("");
  isTestServer = settings["CONFIG_SERVER"]["TEST_SERVER"].toBool();
  isUpdateCheckOn = settings["UPDATE_SERVER"]["use"].toBool();
  isServerChoiceOn = settings["SHOW_SELECT_SERVER"].toBool();
  developerServers = settings["DEVELOPER_SERVERS"];
  isDeveloperMode = settings["SHOW_ERROR"].toBool();
  isFishingOnlyEdition = settings["ONLY_FISH_GAME"].toBool();
  isIdentityCheckOn = settings["INDULGE_SHOW"].toBool();
  promoterId = int(settings["PROMOTER_ID"].toInt());
  externalServices = settings["SERVICES"];
}

// App::deleteUpdate() has to call this before it removes the version files, to know which version
// failed.
Version hallVersion() { return Version::of(files().readJson("hall2/version.json")); }
