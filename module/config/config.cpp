#include "module/config/config.h"

#include <random>

#include "engine/file/Files.h"
#include "engine/file/UserDefault.h"

Config::Config() {
  const Value settings = files().readJson("config/config.json");
  configServer = settings["CONFIG_SERVER"]["host"].toText();
  fallbackServer = settings["CONFIG_SERVER"]["fallback"].toText();
  updateKey = files().read("config/update_key.pem").value_or("");
  testServer = settings["CONFIG_SERVER"]["TEST_SERVER"].toBool();
  checkUpdates = settings["UPDATE_SERVER"]["use"].toBool();
  showSelectServer = settings["SHOW_SELECT_SERVER"].toBool();
  showError = settings["SHOW_ERROR"].toBool();
  onlyFishGame = settings["ONLY_FISH_GAME"].toBool();
  indulgeShow = settings["INDULGE_SHOW"].toBool();
  promoterId = int(settings["PROMOTER_ID"].toInt());
}

Version hallVersion() { return Version::of(files().readJson("hall2/version.json")); }

std::string clientMarkId() {
  std::string id = userDefault().getString("install_id");
  if (!id.empty()) return id;
  std::random_device chance;
  id = std::to_string(std::uniform_int_distribution(10'000'000'000'000, 99'999'999'999'999)(chance));
  userDefault().set("install_id", id);
  userDefault().flush();
  return id;
}
