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

// The server's names become folders and addresses. Below "hall" lie the lobby's own archives, and
// an old one could come back as a game.
bool isPlain(const std::string& name) {
  return !name.empty() && name != "hall" && std::ranges::all_of(name, [](unsigned char letter) {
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

void GameItemManager::downloadGame(Steps steps) {
  hall().download = this;
  const Value installed = installedVersion(folder());
  const auto ended = [=, this](Update::Result result) {
    hall().download = {};
    const bool hasNone = result == Update::Result::Missing || result == Update::Result::NotSigned;
    if (hasNone && installed) {  // it runs as it is
      steps.installed(true);
      return enterGame();
    }
    if (result == Update::Result::Missing || result == Update::Result::NotFetched)
      return steps.downloaded(false);
    const bool isTaken = result == Update::Result::Taken;
    if (isTaken) files().addSearchPath(paths().updateModule + folder() + "/res/");  // from now on
    steps.installed(isTaken);
    if (isTaken) enterGame();
  };
  const Version here = Version::of(installed);
  takeUpdate({.urls = updateUrls(folder(), here, Version::of(game)),
              .file = "temp/" + folder() + ".zip",  // so that none meets another's
              .retry = 0,                           // the player may want to do something else
              .progress = [=](double percent) { steps.progress(int(std::ceil(percent))); },
              .arrived = [=] { steps.downloaded(true); },
              .ended = ended},
             this);
}

void GameItemManager::enterGame() const {
  if (const auto enter = enter_) return enter();  // which may end whoever fetched it
  mainController().startGameById(int(game["gameId"].toInt()));
}
