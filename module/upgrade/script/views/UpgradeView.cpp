#include "module/upgrade/script/views/UpgradeView.h"

#include <cmath>

#include "engine/action/Actions.h"
#include "engine/core/Log.h"
#include "engine/draw/Label.h"
#include "engine/file/Files.h"
#include "engine/file/UserDefault.h"
#include "engine/scene/Director.h"
#include "engine/ui/Bars.h"
#include "engine/ui/TextField.h"
#include "host/Host.h"
#include "module/App.h"
#include "module/config/config.h"
#include "module/hall2/script/MyApp.h"
#include "module/public/script/core/LoadingSteps.h"
#include "module/public/script/event/NetEventDispatch.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/network/DownloadManager.h"
#include "module/sdk/util/Util.h"
#include "module/sdk/util/VQInterface.h"
#include "module/upgrade/script/copyright_config.h"
#include "module/upgrade/script/libs/NetworkHelper.h"
#include "module/upgrade/script/libs/SignedArchive.h"
#include "module/upgrade/script/managers/ServerConfigManager.h"
#include "module/upgrade/script/mvc/AppBase.h"
#include "module/upgrade/script/views/Sea.h"

REGISTER_VIEW(UpgradeView);

namespace {

const std::string kArchive = "update/tempUpdate.zip", kPackage = "update/tempUpdate.apk";
constexpr int kAndroidWithPermissions = 23;

}  // namespace

void UpgradeView::onCreate() {
  addChild(makeSea(), -1);
  part<Label>("Text_title").setText(host().facts.appTitle);
  showDownload(false);
  part("Panel_1").setVisible(false);
  showNotice();
  if (userDefault().getString("STATE_AGREE") == "ok") return splash();
  getApp().addView("XieyiView", {{"tab", 2}}, this);
  const auto agreed = [this](const Event::News& news) {
    if (news.param["STATE_AGREE"].toText() == "ok") splash();
  };
  netEventDispatch().addEventListener(NetEventName::CONTIUNE_GAME, agreed, this);
}

void UpgradeView::showNotice() {
  const Value lines = copyrightNotice(host().facts.channel, host().facts.appTitle);
  part<Label>("beian1").setText(lines[0].toText());
  part<Label>("beian2").setText(lines[1].toText());
}

void UpgradeView::splash() {
  Node& image = part("Image_4");
  image.setVisible(true);
  image.runAction(sequence(wait(1.5), fadeOut(0.2), hide(), call([this] {
                             if (config().showSelectServer) return showServers();
                             start();
                           })));
}

// Developers choose the server: one of the settings' list, or any other by its address.
void UpgradeView::showServers() {
  part("Panel_1").setVisible(true);
  const auto use = [this](const std::string& server) {
    config().configServer = server;
    part("Panel_1").setVisible(false);
    start();
  };
  click("Panel_1/Button_default", [use] { use(config().configServer); });
  click("Panel_1/Button_other",
        [this, use] { use(part<TextField>("Panel_1/TextField_address").getText()); });
}

// --- The start-up configuration ---

void UpgradeView::start() {
  showDownload(true);
  setDesc("正在检查更新...");
  setPercent(0);
  host().setCrashUser(util().getClientMarkId());
  fetchConfig("", !config().testServer);
}

void UpgradeView::fetchConfig(const std::string& server, bool fallbackLeft) {
  const auto fetched = [=, this](bool arrived) {
    if (arrived) return decide();
    if (fallbackLeft && !config().fallbackServer.empty())
      return fetchConfig(config().fallbackServer, false);
    newDialog("网络连接失败，请检查您的网络", [this] { fetchConfig("", false); });
  };
  serverConfig().update(this, fetched, server);
}

void UpgradeView::decide() {
  const bool justUpdated = std::exchange(App::current().updateSucc, false);
  if (!config().checkUpdates || justUpdated) return askPermissions();
  const auto decision = upgradeManager().checkUpdate();
  switch (decision.kind) {
    case UpgradeManager::Decision::Start:
      return askPermissions();
    case UpgradeManager::Decision::Restart:
      return restart();
    case UpgradeManager::Decision::DownloadZip:
      return applyArchive(decision);
    case UpgradeManager::Decision::DownloadApk:
      return newPackage(decision.url);
  }
}

// --- Updates ---

void UpgradeView::download(const std::string& url, const std::string& file,
                           std::function<void()> done) {
  setDesc("下载中...");
  setPercent(0);
  files().remove(file);
  downloadManager().startDownload(
      {.url = url,
       .path = file,
       .retry = DownloadManager::kForEver,
       .timeout = 20000,
       .progress = [this](double percent) { setPercent(std::round(percent)); }},
      this, [this, done](bool arrived) {
        if (arrived) return done();
        retryLater("下载失败，请重试");
      });
}

void UpgradeView::applyArchive(const UpgradeManager::Decision& decision) {
  download(decision.url, kArchive, [=, this] {
    download(decision.url + ".sig", kArchive + ".sig", [=, this] { install(decision); });
  });
}

void UpgradeView::install(const UpgradeManager::Decision& decision) {
  setDesc("解压中...");
  setPercent(0);
  const auto installed = [=, this](Installed result) {
    if (result == Installed::NotSigned) return retryLater("更新包校验失败，请重试");
    if (result == Installed::Broken) return retryLater("更新包解压失败，请重试");
    upgradeManager().archiveApplied(decision.version);
    App::current().updateSucc = true;
    restart();
  };
  installArchive(kArchive, this, installed,
                 [this](int done, int total) { setPercent(total > 0 ? done * 100.0 / total : 0); });
}

void UpgradeView::restart() { getApp().replaceScene("UpgradeLockView"); }

void UpgradeView::newPackage(const std::string& url) {
  const std::string& platform = host().facts.platform;
  if (platform == "ios") {
    host().call("updateApp", {{"_url", url}});
  } else if (platform == "android") {
    download(url, kPackage, [this] {
      performWithDelay(
          [] {
            upgradeManager().packageComing();
            if (host().installPackage(files().writableName(kPackage))) director().quit();
          },
          0.5);
    });
  } else {
    setDesc("有新版本，请下载安装");
    newDialog("有新版本，请下载安装", [url] { host().openUrl(url); });
  }
}

void UpgradeView::retryLater(const char* text) {
  newDialog(text, [this] { start(); });
}

// --- Loading ---

// Phones ask once for everything the program may need, and keep copies of accounts outside of it.
void UpgradeView::askPermissions() {
  setDesc("");
  const auto goOn = [this] {
    host().call("readSdcardAccount");
    load();
  };
  const char* const kAsked = "app_get_all_permission_state";
  const bool asks = host().facts.platform == "android" && !userDefault().getBool(kAsked) &&
                    vqInterface().call("getSysSDKVersion").toInt() >= kAndroidWithPermissions;
  if (!asks) return goOn();
  userDefault().set(kAsked, true);
  userDefault().flush();
  host().call("askAllPermission", {}, this, [goOn](const Value&) { goOn(); });
}

void UpgradeView::load() { loadStep(0); }

void UpgradeView::loadStep(size_t step) {
  const auto& steps = loadingSteps();
  if (step == steps.size()) return fetchTables();
  performWithDelay(
      [=, this, &steps] {
        steps[step]();
        setPercent(std::ceil(double(step + 1) * 100 / double(steps.size())));
        loadStep(step + 1);
      },
      0);
}

// The lobby waits for nothing but the last table's answer, whatever that is.
void UpgradeView::fetchTables() {
  const auto& names = NetworkHelper::configNames();
  for (const std::string& name : names)
    networkHelper().getJsonConf(name, this, [=, this, &names](bool usable) {
      if (!usable) logInfo("the table %s is not renewed", name.c_str());
      if (name == names.back()) enterLobby();
    });
}

void UpgradeView::enterLobby() { hall().run(); }

// --- What is shown ---

void UpgradeView::showDownload(bool shown) { part("Panel_progress").setVisible(shown); }

void UpgradeView::setPercent(double percent) {
  part<LoadingBar>("Panel_progress/LoadingBar_1").setPercent(float(percent));
  part<Label>("Panel_progress/Text_1").setText(std::to_string(int(percent)) + "%");
}

void UpgradeView::setDesc(std::string_view text) {
  part<Label>("Panel_progress/Text_2").setText(text);
}
