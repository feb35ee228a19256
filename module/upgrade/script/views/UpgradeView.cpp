/*
 * Leads the player from the splash image to the lobby. The methods form a chain in which each one
 * starts the next, often from a callback: agreement, splash, folder check, optional choice of
 * server, configuration, decision about updates, permissions, loading steps, tables. A failed
 * update returns to showProgressAndFetchConfig, and an installed one replaces the scene, so that
 * the chain begins anew. What has to survive this is kept in App::current(). The texts of the
 * progress panel share slowNetworkTimer_, which setDesc cancels.
 */
#include "module/upgrade/script/views/UpgradeView.h"

#include <cmath>

#include "engine/core/Log.h"
#include "engine/core/Scheduler.h"
#include "engine/file/Files.h"
#include "engine/file/UserDefault.h"
#include "engine/node/Actions.h"
#include "engine/scene/Director.h"
#include "engine/ui/Button.h"
#include "engine/ui/Progress.h"
#include "engine/ui/TextField.h"
#include "host/Host.h"
#include "module/App.h"
#include "module/config/config.h"
#include "module/public/script/event/NetEventDispatch.h"
#include "module/public/script/mvc/AppBase.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/network/DownloadManager.h"
#include "module/sdk/network/NetworkHelper.h"
#include "module/sdk/network/ServerConfigManager.h"
#include "module/sdk/util/Util.h"
#include "module/sdk/util/VQInterface.h"
#include "module/upgrade/script/AppUpgrade.h"
#include "module/upgrade/script/SignedArchive.h"
#include "module/upgrade/script/UpgradeManager.h"
#include "module/upgrade/script/copyright_config.h"
#include "module/upgrade/script/views/Sea.h"
#include "module/upgrade/script/views/XieyiView.h"

REGISTER_VIEW(UpgradeView);

namespace {

const std::string kArchiveFile = "update/tempUpdate.zip", kPackageFile = "update/tempUpdate.apk";
constexpr const char* kDownloadFailedText = "下载失败，请检查网络和存储空间后重试";
// From this level on, Android asks for permissions while a program runs. Below it they are granted
// at installation, so there is nothing to ask.
constexpr int kFirstApiLevelWithPermissions = 23;

}  // namespace

void UpgradeView::onCreate() {
  addChild(makeSea(), -1);
  setText("Text_title", host().facts.appTitle);
  // Either is enough. The flag in App::current() spares the player the question when the scene is
  // replaced during the same run.
  if (XieyiView::isAcceptanceSaved() || App::current().hasAcceptedTerms) return showSplash();
  getApp().addView("XieyiView", {{"tab", 2}, {"isFirst", true}}, this);
  // Any answer other than "ok" is ignored, and the start keeps waiting here.
  const auto handleAgreement = [this](const Event::EventData& event) {
    if (event.param["STATE_AGREE"].toText() != "ok") return;
    App::current().hasAcceptedTerms = true;
    showSplash();
  };
  netEventDispatch().addEventListener(NetEventName::CONTIUNE_GAME, handleAgreement, this);
}

void UpgradeView::showSplash() {
  const Value copyrightLines = copyrightNotice(host().facts.channel, host().facts.appTitle);
  setText("beian1", copyrightLines[0]);
  setText("beian2", copyrightLines[1]);
  Node& splashImage = part("Image_4");
  splashImage.setVisible(true);
  // The start continues only from the end of this sequence, after 1.7 s.
  splashImage.runAction(
      sequence(wait(1.5), fadeOut(0.2), hide(), call([this] { checkHomeFolder(); })));
}

// Warns the player now if the home folder can't be written to: a guest account would then be lost
// at the end of the program.
void UpgradeView::checkHomeFolder() {
  const auto continueStart = [this] {
    config().isServerChoiceOn ? showServerChoice() : showProgressAndFetchConfig();
  };
  // Writes 4096 bytes for real, so a full disk is noticed as well as a missing permission. If
  // either the writing or the removal fails, the player is warned but can still go on.
  const std::string testFile = "data/sample";
  if (files().write(testFile, std::string(4096, '.')) && files().remove(testFile))
    return continueStart();
  newDialog("无法保存设置和账号，请检查磁盘空间和文件夹权限。继续游戏的话，游客账号在退出后会丢失",
            continueStart);
}

// Lets developers choose the server: the default one, one from the settings, or any address.
void UpgradeView::showServerChoice() {
  setShown("Panel_1", true);
  // The choice is stored in the configuration before the request starts. The default entry below
  // carries the address already set, so choosing it changes nothing.
  const auto chooseServer = [this](const std::string& server) {
    config().configServerAddress = server;
    setShown("Panel_1", false);
    showProgressAndFetchConfig();
  };
  Value servers =
      Value::list({Value{{"name", "默认服务器"}, {"host", config().configServerAddress}}});
  for (const Value& server : config().developerServers) servers.push(server);
  fillPanel("Panel_1/Panel_servers", "Button_server", servers, [&](Row row, const Value& server) {
    dynamic_cast<Button&>(row.node).setText(server["name"].toText());
    // The address is copied, since the list of servers no longer exists when the button is tapped.
    row.click(SoundCue::None,
              [chooseServer, address = server["host"].toText()] { chooseServer(address); });
  });
  click("Panel_1/Button_other", [this, chooseServer] {
    const std::string address = part<TextField>("Panel_1/TextField_address").getText();
    if (!address.empty()) chooseServer(address);
  });
}

// --- The start-up configuration ---

void UpgradeView::showProgressAndFetchConfig() {
  // Each retry after a failed update also begins here, so the panel and the archive file are reset
  // every time.
  setShown("Panel_progress", true);
  setPercent(0);
  files().remove(kArchiveFile);  // left by an interrupted update
  host().setCrashUser(util().getClientMarkId());
  // With a test server the fallback is off: a failure then shows the dialog instead of switching
  // to another server.
  fetchConfig("", !config().isTestServer);
}

// Makes up to two requests before it asks the player. If the first fails and there is a fallback
// address, the second goes there with canUseFallback false, so its failure opens the dialog. A
// retry from the dialog doesn't use the fallback either.
void UpgradeView::fetchConfig(const std::string& serverAddress, bool canUseFallback) {
  showWaiting("正在检查更新...");
  const bool hasFallback = canUseFallback && !config().fallbackServerAddress.empty();
  const auto handleResult = [=, this](bool isLoaded) {
    // Otherwise the text about the slow network could still appear after the request has ended.
    scheduler().cancel(slowNetworkTimer_);
    if (isLoaded) return handleUpdateDecision();
    if (hasFallback) return fetchConfig(config().fallbackServerAddress, false);
    newDialog("网络连接失败，请检查您的网络", [this] { fetchConfig("", false); });
  };
  serverConfig().update(this, handleResult, serverAddress,
                        hasFallback ? 4 : NetworkHelper::kIdleTimeout);
}

void UpgradeView::handleUpdateDecision() {
  // Reading the flag also clears it, so only the first pass after an installed update skips the
  // check.
  const bool justUpdated = std::exchange(App::current().skipsNextUpdateCheck, false);
  if (!config().isUpdateCheckOn || justUpdated) return askPermissionsAndLoad();
  // This is more than a query: it may delete updates and saves the versions. It needs the loaded
  // configuration, so it can't move ahead of fetchConfig.
  const auto decision = upgradeManager().checkUpdate();
  switch (decision.kind) {
    case UpgradeManager::Decision::Start:
      return askPermissionsAndLoad();
    case UpgradeManager::Decision::Restart:
      return restart();
    case UpgradeManager::Decision::DownloadZip:
      return downloadUpdate(decision.urls);
    case UpgradeManager::Decision::DownloadApk:
      // This decision always carries exactly one address, though it may be empty.
      return installNewPackage(decision.urls[0]);
  }
}

// --- Updates ---

void UpgradeView::showDownloadProgress(double percent) {
  // Each report restarts the timer, so the text about the slow network appears only after 10 s
  // without progress.
  showWaiting("下载中...");
  setPercent(std::round(percent));
}

void UpgradeView::downloadUpdate(const std::vector<std::string>& urls) {
  showWaiting("下载中...");
  setPercent(0);
  // Runs before the archive is downloaded. An accepted signature is kept in App::current(), since
  // this view is gone after the restart.
  const auto acceptsSignature = [](const std::string& signature) {
    if (upgradeManager().isKnownFaultyUpdate(signature)) return false;
    App::current().offeredUpdateSignature = signature;
    return true;
  };
  const auto showUnpacking = [this] {
    // Uses setDesc and not showWaiting, because unpacking doesn't depend on the network and
    // mustn't start the timer.
    setDesc("解压中...");
    setPercent(0);
  };
  // A refused update lets the program start with the version it has. The other failures offer a
  // retry, which fetches the configuration again and so decides anew.
  const auto handleResult = [this](Update::Result result) {
    switch (result) {
      case Update::Result::Missing:
        return offerRetry("服务器上没有更新包，请稍后重试");
      case Update::Result::DownloadFailed:
        return offerRetry(kDownloadFailedText);
      case Update::Result::RefusedByCaller:
        return askPermissionsAndLoad();
      case Update::Result::InvalidArchive:
        return offerRetry("更新包校验失败，请重试");
      case Update::Result::UnpackFailed:
        return offerRetry("更新包解压失败，请检查存储空间后重试");
      case Update::Result::Installed:
        upgradeManager().onUpdateInstalled();
        // Has to be set before the restart, as the next view reads it in handleUpdateDecision.
        App::current().skipsNextUpdateCheck = true;
        return restart();
    }
  };
  // The view is passed as the owner, so the work is given up with it and the callbacks don't reach
  // a deleted view.
  installUpdate({.urls = urls,
                 .archiveFile = kArchiveFile,
                 .acceptsSignature = acceptsSignature,
                 .onDownloadProgress = [this](double percent) { showDownloadProgress(percent); },
                 .onDownloaded = showUnpacking,
                 .onUnpackProgress =
                     [this](int unpackedFiles, int fileCount) {
                       // 30 of 120 files give 25 %. A count of zero shows 0 % instead of dividing
                       // by it.
                       setPercent(fileCount > 0 ? unpackedFiles * 100.0 / fileCount : 0);
                     },
                 .onEnded = handleResult},
                this);
}

// Replaces only the scene. The process goes on, and with it the flags in App::current().
void UpgradeView::restart() { getApp().replaceScene("UpgradeLockView"); }

// On iOS the native side takes over. Android downloads the package and starts the installer.
// Elsewhere the dialog returns after each confirmation, so the start never gets past it with the
// old package.
void UpgradeView::installNewPackage(const std::string& url) {
  const std::string& platform = host().facts.platform;
  if (platform == "ios") {
    vqInterface().call("updateApp", {{"url", url}});
  } else if (platform == "android") {
    showWaiting("下载中...");
    setPercent(0);
    files().remove(kPackageFile);
    downloadManager().startDownload(
        {.url = url,
         .path = kPackageFile,
         .timeout = 20000,  // seconds
         .onProgress = [this](double percent) { showDownloadProgress(percent); }},
        this, [this](bool isDownloaded) {
          if (!isDownloaded) return offerRetry(kDownloadFailedText);
          performWithDelay([this] { runPackageInstaller(); }, 0.5);
        });
  } else {
    setDesc("有新版本，请下载安装");
    newDialog("有新版本，请下载安装\n" + (url.empty() ? "下载地址请咨询客服" : url), [=, this] {
      if (!url.empty()) host().openUrl(url);
      installNewPackage(url);  // shows the dialog again, in case no browser opened
    });
  }
}

// The system's installer installs the package. This program has to end first.
void UpgradeView::runPackageInstaller() {
  // Has to come before the installer, since the program quits as soon as that has been started.
  upgradeManager().forgetModuleVersions();
  if (host().installPackage(files().writableFullPath(kPackageFile))) return director().quit();
  offerRetry("安装失败，请重试");
}

void UpgradeView::offerRetry(const char* text) {
  // Without this, the text about the slow network could replace the one behind the dialog.
  scheduler().cancel(slowNetworkTimer_);
  setPercent(0);
  newDialog(text, [this] { showProgressAndFetchConfig(); });
}

// --- Loading ---

// On phones: asks once for all permissions that the program may need, then reads the copy of the
// accounts that is kept outside of the program's folder. After that, the loading steps begin.
void UpgradeView::askPermissionsAndLoad() {
  setDesc("");
  setShown("Panel_progress/Image_3", true);
  const auto continueStart = [this] {
    vqInterface().call("readSdcardAccount");
    runLoadingStep();
  };
  const char* const kHasAskedSetting = "app_get_all_permission_state";
  // The question is skipped if it was asked before, whatever the answer was.
  if (userDefault().getBool(kHasAskedSetting) ||
      vqInterface().call("getSysSDKVersion").toInt() < kFirstApiLevelWithPermissions)
    return continueStart();
  // Saved before asking, so the question isn't repeated even if the program ends while it is open.
  userDefault().set(kHasAskedSetting, true);
  // The answer itself is ignored: refused permissions don't stop the start. If the call can't be
  // made, no answer will come, so the start continues directly.
  const auto handleAnswer = [continueStart](const Value&) { continueStart(); };
  if (!vqInterface().tryCall("askAllPermission", {}, this, handleAnswer)) continueStart();
}

void UpgradeView::runLoadingStep(size_t stepIndex) {
  const auto& steps = appUpgrade().loadingSteps;
  if (stepIndex == steps.size()) return fetchTables();
  // Each step runs in a delayed call of its own, which lets the bar be redrawn in between. The
  // list is captured by reference, as [=] alone would copy all of it for every step.
  performWithDelay(
      [=, this, &steps] {
        runAndReportErrors(
            steps[stepIndex]);  // most steps only save time later, so a failure doesn't matter
        // With 7 steps the first gives 15 % and the last 100 %. An empty list never gets here,
        // since it goes straight to fetchTables.
        setPercent(std::ceil(double(stepIndex + 1) * 100 / double(steps.size())));
        runLoadingStep(stepIndex + 1);
      },
      0);
}

// Updates the tables. Opens the lobby when the request for the last table ends, even if it failed,
// and after 3 s in any case.
void UpgradeView::fetchTables() {
  constexpr double kTablesTimeout = 3;
  const auto& tableNames = NetworkHelper::replaceableTableNames();
  for (const std::string& tableName : tableNames)
    networkHelper().getJsonConf(tableName, this, [=, &tableNames](bool isUsable) {
      if (!isUsable) logInfo("the table %s couldn't be loaded", tableName.c_str());
      // Only the last name in the list counts, so requests for other tables may still be running
      // when the lobby opens. With an empty list, the timer below opens it.
      if (tableName == tableNames.back()) appUpgrade().showLobby();
    });
  scheduler().after(this, kTablesTimeout, [] { appUpgrade().showLobby(); });
}

// --- Progress ---

void UpgradeView::setPercent(double percent) {
  part<LoadingBar>("Panel_progress/LoadingBar_1").setPercent(float(percent));
  // The text drops the fraction: 1 of 3 unpacked files shows 33 %, while the bar gets the exact
  // value.
  setText("Panel_progress/Text_1", std::to_string(int(percent)) + "%");
}

void UpgradeView::setDesc(const char* text) {
  // A timer left from an earlier showWaiting would otherwise overwrite the new text.
  scheduler().cancel(slowNetworkTimer_);
  setText("Panel_progress/Text_2", text);
}

void UpgradeView::showWaiting(const char* text) {
  constexpr double kSlowNetworkDelay = 10;
  // Has to come before the new timer is started, because setDesc cancels the one in
  // slowNetworkTimer_.
  setDesc(text);
  slowNetworkTimer_ =
      scheduler().after(this, kSlowNetworkDelay, [this] { setDesc("网络较慢，请稍候..."); });
}
