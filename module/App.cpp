#include "module/App.h"

#include "engine/Engine.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/LogFile.h"
#include "engine/core/Scheduler.h"
#include "engine/file/Files.h"
#include "engine/scene/Director.h"
#include "engine/scene/Window.h"
#include "host/Host.h"
#include "module/Service.h"
#include "module/config/config.h"
#include "module/game/controller/RoomEntry.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/LoadingSteps.h"
#include "module/public/script/utils/ScreenFit.h"
#include "module/sdk/util/VQInterface.h"
#include "module/sdk/util/VQLog.h"
#include "module/upgrade/script/AppUpgrade.h"
#include "module/upgrade/script/UpgradeManager.h"

namespace {

App* runningApp = nullptr;

void handleError(const std::string& message) {
  logError("%s", message.c_str());
  host().reportError(message);
  if (config().isDeveloperMode && director().getRunningScene()) appUpgrade().showErr(message);
}

}  // namespace

App& App::current() {
  if (!runningApp) throw ProgramError("App::current() needs a running program");
  return *runningApp;
}

void keepService(std::shared_ptr<void> instance) {
  App::current().services_.push_back(std::move(instance));
}

App::Lifetime::Lifetime(App& app) : app(app) {
  runningApp = &app;
  setErrorHandler(handleError);
}

App::Lifetime::~Lifetime() {
  app.endProgram();
  setErrorHandler({});
  runningApp = nullptr;
}

App::App(std::string configServerAddress, std::string publicUpdateKey)
    : configServerAddress_(std::move(configServerAddress)),
      publicUpdateKey_(std::move(publicUpdateKey)) {
  startProgram();
}

void App::startProgram() {
  fitScreen();
  setSearchPaths();
  appendToLogFile("version " + host().facts.packageVersion + ", lobby " + hallVersion().text());
  if (auto& window = Engine::current().window) window->setIcon("upgrade/res/main/icon.png");
  for (const char* folder : {"data", "cache", "update", "temp", "log"}) files().makeFolder(folder);
  for (const std::string& path : files().list("update"))  // left by an interrupted download
    if (path.ends_with(".part")) files().remove(path);
  files().removeFolder("temp/unpack");  // left by an interrupted unpack()
  if (!configServerAddress_.empty()) {  // use only this server
    config().configServerAddress = configServerAddress_;
    config().fallbackServerAddress = "";
  }
  if (!publicUpdateKey_.empty()) config().publicUpdateKey = publicUpdateKey_;
  VQLog::init();
  try {
    appUpgrade().loadingSteps = loadingSteps();
    appUpgrade().showLobby = [this] { showOrRestart([] { hall().run(); }); };
    appUpgrade().run();
  } catch (const std::exception& error) {
    if (!deleteUpdate(error)) throw;
    restartNow();
  }
}

// Deletes the installed update. The package works without it. Returns false if there is none. An
// update that worked before was damaged, perhaps by a power failure, and is downloaded again. An
// update that was just installed is faulty: it is marked, so that it isn't installed again.
bool App::deleteUpdate(const std::exception& error) {
  const Version version = hallVersion();
  // First the versions: if the program is killed meanwhile, the rest doesn't count as installed.
  for (const std::string& path : files().list("update/module"))
    if (path.ends_with("/version.json")) files().remove(path);
  if (!files().removeFolder("update/module")) return false;
  skipsNextUpdateCheck = !offeredUpdateSignature.empty();
  if (skipsNextUpdateCheck) upgradeManager().markFaulty(version, offeredUpdateSignature);
  logWarn("restarting without the installed update, because it failed: %s", error.what());
  return true;
}

void App::showOrRestart(const std::function<void()>& showScreen) {
  try {
    showScreen();
  } catch (const std::exception& error) {
    if (!deleteUpdate(error)) throw;
    restart();
  }
}

// Removes the screens before the services, because their destructors may use services.
void App::endProgram() {
  roomEntry().giveUpSeat();
  director().endScenes();
  while (!services_.empty()) {
    const auto lastService = std::move(services_.back());
    services_.pop_back();
  }
}

void App::restartNow() {
  endProgram();
  Engine::current().reloadResources();
  startProgram();
}

void App::restart() {
  scheduler().after(this, 0, [this] { restartNow(); });
}

void restoreLandscape() {
  const auto [width, height] = director().getFrameSize();
  if (height > width && vqInterface().tryCall("requestLandScape"))
    director().setFrameSize({height, width});
  fitScreen();
}
