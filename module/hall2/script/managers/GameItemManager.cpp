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
#include "module/sdk/network/DownloadManager.h"
#include "module/sdk/network/ServerConfigManager.h"
#include "module/upgrade/script/libs/SignedArchive.h"

namespace {

// The server's names become folders and addresses.
bool isPlain(const std::string& name) {
  return !name.empty() && std::ranges::all_of(name, [](unsigned char letter) {
    return std::islower(letter) || std::isdigit(letter) || letter == '_';
  });
}

Value installedVersion(const std::string& folder) {
  return files().readJson(folder + "/version.json");
}

}  // namespace

// What the server calls a game need not be where it lies.
std::string GameItemManager::folder() const {
  const auto* known = ProjectConfig::find(int(game["gameId"].toInt()));
  return known ? known->def.dir : game["gameName"].toText();
}

GameItemManager::GameStatus GameItemManager::checkStatus() const {
  constexpr int kSoon = 4;
  if (!game["gameOpen"].toBool() || game["tag"] == kSoon || !isPlain(folder()))
    return GameStatus::NOTOPEN;
  if (serverConfig().flag("closed")) return GameStatus::MAINTAIN;
  const Value here = installedVersion(folder());
  if (!here) return GameStatus::DOWNLOAD;
  const bool isOld = Version::of(here) < Version::of(game);
  return config().takesArchives() && isOld ? GameStatus::UPDATE : GameStatus::NORMAL;
}

void GameItemManager::onIcon(const std::function<void()>& download) const {
  if (hall().mustWait() || !hall().takeClick()) return;
  switch (checkStatus()) {
    case GameStatus::NORMAL:
      return enterGame();
    case GameStatus::NOTOPEN:
      return newTip("游戏暂未开启,敬请期待！");
    case GameStatus::MAINTAIN:
      return newTip("游戏维护中");
    case GameStatus::DOWNLOAD:
    case GameStatus::UPDATE:
      return download();
  }
}

std::string GameItemManager::getIconLocal() const {
  const std::string icon = "icons/" + game["gameId"].toText() + ".png",
                    fetched = "update/http/" + icon;
  return files().exists(fetched) ? fetched : "hall2/res/" + icon;
}

std::string GameItemManager::archive() const { return "temp/" + folder() + ".zip"; }

// Whole, or only what has changed since the version that is here.
std::string GameItemManager::archiveUrl() const {
  const Version offered = Version::of(game);
  const Value here = installedVersion(folder());
  std::string url =
      serverConfig().getServerHallDownloadUrl() + folder() + "/" + offered.text() + "/";
  if (here && Version::of(here).major == offered.major) url += Version::of(here).text() + "/";
  return url + "update.zip";
}

void GameItemManager::downloadGame(Steps steps) {
  steps_ = std::move(steps);
  hall().download = this;
  fetch(archiveUrl(), archive(), [this] {
    fetch(archiveUrl() + ".sig", archive() + ".sig", [this] { finishDownload(true); });
  });
}

void GameItemManager::fetch(const std::string& url, const std::string& file,
                            std::function<void()> arrived) {
  const auto progress = [this](double percent) { steps_.progress(int(std::ceil(percent))); };
  downloadManager().startDownload(
      {.url = url, .path = file, .retry = 0, .progress = progress}, this,
      [=, this](bool isHere) { isHere ? arrived() : finishDownload(false); });
}

void GameItemManager::finishDownload(bool arrived) {
  if (!arrived) hall().download = {};
  steps_.downloaded(arrived);
  if (!arrived) return;
  installArchive(archive(), archiveUrl(), this, [this](Installed result) {
    hall().download = {};
    if (result == Installed::Yes)
      files().addSearchPath(paths().updateModule + folder() + "/res/");  // from now on
    steps_.installed(result == Installed::Yes);
    if (result == Installed::Yes) enterGame();
  });
}

void GameItemManager::enterGame() const {
  if (const auto enter = enter_) return enter();  // which may end whoever fetched it
  mainController().startGameById(int(game["gameId"].toInt()));
}
