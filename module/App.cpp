#include "module/App.h"

#include "engine/Engine.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Scheduler.h"
#include "engine/file/Files.h"
#include "engine/scene/Director.h"
#include "engine/scene/Window.h"
#include "host/Host.h"
#include "module/Service.h"
#include "module/config/config.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/LoadingSteps.h"
#include "module/public/script/utils/ScreenFit.h"
#include "module/sdk/util/VQInterface.h"
#include "module/sdk/util/VQLog.h"
#include "module/upgrade/script/AppUpgrade.h"

namespace {

App* running = nullptr;

// There until a start has shown that what an update brought works.
constexpr const char* kOnTrial = "update/on_trial";
constexpr const char* kDropped = "update/dropped";  // the version that was, last

// A power cut may have damaged it. The package is whole without it, and it is fetched anew.
bool dropUpdate() {
  files().write(kDropped, hallVersion().text());
  const bool dropped = files().removeFolder("update/module");
  if (dropped) logWarn("begins without its update, which seems to be damaged");
  return dropped;
}

void onError(const std::string& message) {
  logError("%s", message.c_str());
  host().reportScriptError(message, "");
  if (config().showError && director().getRunningScene()) appUpgrade().showErr(message);
}

}  // namespace

App& App::current() {
  if (!running) throw ProgramError("the program does not run");
  return *running;
}

void keepService(std::shared_ptr<void> made) {
  App::current().services_.push_back(std::move(made));
}

App::Presence::Presence(App& app) : app(app) {
  running = &app;
  setErrorHandler([&app](const std::string& message) {
    app.hadErrors_ = true;
    onError(message);
  });
}

App::Presence::~Presence() {
  app.end();
  setErrorHandler({});
  running = nullptr;
}

App::App(std::string configServer, std::string updateKey)
    : configServer_(std::move(configServer)), updateKey_(std::move(updateKey)) {
  director().onBackground.connect(this, [this] { trustUpdate(); });  // it may be killed there
  begin();
}

void App::begin() {
  fitScreen();
  setSearchPaths();
  if (auto& window = Engine::current().window) window->setIcon("upgrade/res/main/icon.png");
  for (const char* folder : {"data", "cache", "update", "temp", "log"}) files().makeFolder(folder);
  for (const std::string& path : files().list("update"))  // of a download that was cut short
    if (path.ends_with(".part")) files().remove(path);
  if (files().exists(kOnTrial)) dropUpdate();
  files().write(kOnTrial, "");
  hadErrors_ = false;
  if (!configServer_.empty()) config().configServer = configServer_;
  if (!updateKey_.empty()) config().updateKey = updateKey_;
  VQLog::init();
  try {
    appUpgrade().loadingSteps = loadingSteps();
    appUpgrade().showLobby = [this] {
      hall().run();
      trustUpdate();
    };
    appUpgrade().run();
  } catch (const std::exception& error) {
    if (!dropUpdate()) throw;
    logWarn("%s", error.what());
    beginAnew();
  }
}

// At the login screen, or when the player leaves before it. After a crash or an error on the way
// there, the next start does without the update, unless it was no better when fetched anew.
void App::trustUpdate() {
  if (!hadErrors_ || files().read(kDropped) == hallVersion().text()) files().remove(kOnTrial);
}

// The screens go first, since they may need the services on their way out.
void App::end() {
  trustUpdate();
  director().endScenes();
  while (!services_.empty()) {
    const auto last = std::move(services_.back());
    services_.pop_back();
  }
}

void App::beginAnew() {
  end();
  Engine::current().renew();
  begin();
}

void App::restart() {
  scheduler().after(this, 0, [this] { beginAnew(); });
}

void restoreLandscape() {
  const auto [width, height] = director().getFrameSize();
  if (height > width && vqInterface().ask("requestLandScape"))
    director().setFrameSize({height, width});
  fitScreen();
}
