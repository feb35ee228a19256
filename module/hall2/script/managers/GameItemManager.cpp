#include "module/hall2/script/managers/GameItemManager.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "engine/file/Files.h"
#include "module/config/config.h"
#include "module/game/controller/MainController.h"
#include "module/game/data/ProjectConfig.h"
#include "module/hall2/script/Hall.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/network/ServerConfigManager.h"
#include "module/upgrade/script/SignedArchive.h"

namespace {

// Whether a name from the server is safe as a folder and in a URL. "hall" isn't allowed: its
// archives are the lobby's, and an old one could be installed as a game.
bool isSafeFolderName(const std::string& name) {
  return !name.empty() && name != "hall" && std::ranges::all_of(name, [](unsigned char letter) {
    return std::islower(letter) || std::isdigit(letter) || letter == '_';
  });
}

Value installedVersion(const std::string& folder) {
  return files().readJson(folder + "/version.json");
}

}  // namespace

// The folder can have another name than the game has on the server.
std::string GameItemManager::folder() const {
  const auto* project = ProjectConfig::find(int(game["gameId"].toInt()));
  return project ? project->def.dir : game["gameName"].toText();
}

GameItemManager::GameStatus GameItemManager::checkStatus() const {
  constexpr int kComingSoonTag = 4;
  if (!game["gameOpen"].toBool() || game["tag"] == kComingSoonTag || !isSafeFolderName(folder()))
    return GameStatus::NOTOPEN;
  if (serverConfig().isFlagOn("closed")) return GameStatus::MAINTAIN;
  const Value localVersion = installedVersion(folder());
  if (!localVersion) return GameStatus::DOWNLOAD;
  const bool isOutdated = Version::of(localVersion) < Version::of(game);
  return config().canUpdate() && isOutdated ? GameStatus::UPDATE : GameStatus::NORMAL;
}

void GameItemManager::onIcon(const std::function<void()>& startDownload) const {
  if (hall().warnIfDownloading() || !hall().acceptGameTap()) return;
  switch (checkStatus()) {
    case GameStatus::NORMAL:
      return enterGame();
    case GameStatus::NOTOPEN:
      return newTip("游戏暂未开启,敬请期待！");
    case GameStatus::MAINTAIN:
      return newTip("游戏维护中");
    case GameStatus::DOWNLOAD:
    case GameStatus::UPDATE:
      return startDownload();
  }
}

std::string GameItemManager::getIconLocal() const {
  const std::string iconPath = "icons/" + game["gameId"].toText() + ".png",
                    downloadedIconPath = "update/http/" + iconPath;
  return files().exists(downloadedIconPath) ? downloadedIconPath : "hall2/res/" + iconPath;
}

void GameItemManager::downloadGame(Callbacks callbacks) {
  hall().downloader = this;
  const Value localVersion = installedVersion(folder());
  const auto handleResult = [=, this](Update::Result result) {
    hall().downloader = {};
    const bool hasNoUpdate =
        result == Update::Result::Missing || result == Update::Result::InvalidArchive;
    if (hasNoUpdate && localVersion) {  // the installed version runs
      callbacks.onInstalled(true);
      return enterGame();
    }
    if (result == Update::Result::Missing || result == Update::Result::DownloadFailed)
      return callbacks.onDownloaded(false);
    const bool isInstalled = result == Update::Result::Installed;
    // The folder may be new.
    if (isInstalled) files().addSearchPath(paths().updateModuleFolder + folder() + "/res/");
    callbacks.onInstalled(isInstalled);
    if (isInstalled) enterGame();
  };
  const Version oldVersion = Version::of(localVersion);
  installUpdate(
      {.urls = updateUrls(folder(), oldVersion, Version::of(game)),
       .archiveFile = "temp/" + folder() + ".zip",  // each download has a separate file
       .maxRetries = 0,                             // the player may want to do something else
       .onDownloadProgress = [=](double percent) { callbacks.onProgress(int(std::ceil(percent))); },
       .onDownloaded = [=] { callbacks.onDownloaded(true); },
       .onEnded = handleResult},
      this);
}

void GameItemManager::enterGame() const {
  if (const auto onReady = onReady_) return onReady();  // a copy: it may delete this object
  mainController().startGameById(int(game["gameId"].toInt()));
}
