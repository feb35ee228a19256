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
#include "module/upgrade/script/libs/SignedArchive.h"

namespace {

// Whether a name from the server is safe as a folder and in a URL. "hall" isn't allowed: its
// archives are the lobby's, and an old one could be installed as a game.
bool isPlain(const std::string& name) {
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
  return config().canUpdate() && isOld ? GameStatus::UPDATE : GameStatus::NORMAL;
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

void GameItemManager::downloadGame(Steps steps) {
  hall().download = this;
  const Value installed = installedVersion(folder());
  const auto ended = [=, this](Update::Result result) {
    hall().download = {};
    const bool hasNone = result == Update::Result::Missing || result == Update::Result::NotSigned;
    if (hasNone && installed) {  // there is no update: the installed version runs
      steps.installed(true);
      return enterGame();
    }
    if (result == Update::Result::Missing || result == Update::Result::DownloadFailed)
      return steps.downloaded(false);
    const bool isTaken = result == Update::Result::Installed;
    if (isTaken) files().addSearchPath(paths().updateModule + folder() + "/res/");  // may be new
    steps.installed(isTaken);
    if (isTaken) enterGame();
  };
  const Version here = Version::of(installed);
  installUpdate({.urls = updateUrls(folder(), here, Version::of(game)),
                 .file = "temp/" + folder() + ".zip",  // each download has a separate file
                 .retry = 0,                           // the player may want to do something else
                 .progress = [=](double percent) { steps.progress(int(std::ceil(percent))); },
                 .arrived = [=] { steps.downloaded(true); },
                 .ended = ended},
                this);
}

void GameItemManager::enterGame() const {
  if (const auto enter = enter_) return enter();  // a copy: it may delete this object
  mainController().startGameById(int(game["gameId"].toInt()));
}
