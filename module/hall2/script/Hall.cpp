/*
 * Sets up the lobby application and ties it to the rest of the program: the constructor gives
 * callbacks to the host and the main controller, which lead back to showLobby() or showLogin().
 * Two small guards hold back actions during a download and game taps in quick succession.
 */
#include "module/hall2/script/Hall.h"

#include "engine/core/Clock.h"
#include "engine/file/Files.h"
#include "host/Host.h"
#include "module/App.h"
#include "module/game/controller/MainController.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/ScreenFit.h"
#include "module/sdk/network/ServerConfigManager.h"
#include "module/sdk/pb/KeepAlive.h"
#include "module/sdk/util/VQInterface.h"

Hall::Hall()
    : AppBase({.defaultSceneName = "LoginView",
               .gamename = "hall2",
               .minOverlayZOrder = 2,
               .packages = {"activetopic", "activetopic_2", "activetopic_3", "activetopic_4", "vdq",
                            "actsmalltopic_1", "actsmalltopic_2", "elftopic"}}),
      openersFile_(files().readJson("hall2/res/json/openers.json")) {
  if (serverConfig().isPackageOptionOn("antiaddict"))
    vqInterface().call("yyb_setAntiAddict", {{"on", true}});
  // A store can log the player out itself.
  host().call("G_BackToLogin", {}, this, [this](const Value&) { showLogin(); });
  mainController().isSingle = [] { return data().games.isSingle(); };
  mainController().showHall = [this] {
    // In single mode the way back leads to the login instead of the lobby.
    if (data().games.isSingle()) return showLogin();
    showLobby();
  };
}

void Hall::showLobby() {
  fitScreen();  // a window may have another shape by now
  App::current().showOrRestart([this] { replaceScene("HallView"); });
}

void Hall::showLogin() {
  restoreLandscape();
  mainController().uninit();  // gives up the player's seat, so it needs the connection
  keepAlive().disconnect();
  data().resetData();
  replaceScene("LoginView", {{"autoLogin", false}});
}

bool Hall::warnIfDownloading() const {
  // A weak reference becomes null when its object is destroyed, so a downloader that goes away
  // can't block the lobby for good.
  if (!downloader) return false;
  newTip("游戏下载中，请稍后！！！");
  return true;
}

bool Hall::acceptGameTap() {
  // A refused tap doesn't extend the wait: after a tap at 10.0 seconds, one at 10.6 is refused and
  // one at 11.0 is accepted.
  if (steadySeconds() < nextGameTapAllowedAt_) return false;
  nextGameTapAllowedAt_ = steadySeconds() + 1;
  return true;
}
