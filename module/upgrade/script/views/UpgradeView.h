// The start-up screen, from the start of the program to the lobby. It shows the user agreement and
// the splash screen, and requests the start-up configuration. Then it installs an update and
// restarts, or downloads a new package, or loads the resources and opens the lobby.
#pragma once

#include "engine/core/Scheduler.h"
#include "module/public/script/mvc/ViewBase.h"

class UpgradeView : public ViewBase {
 public:
  UpgradeView() : ViewBase("upgrade/res/main/LayerMain.csb") {}

 protected:
  void onCreate() override;

 private:
  void showSplash();
  void checkHomeFolder();
  void showServerChoice();

  void showProgressAndFetchConfig();
  // From the chosen server if `serverAddress` is "".
  void fetchConfig(const std::string& serverAddress, bool canUseFallback);
  void handleUpdateDecision();

  void showDownloadProgress(double percent);
  void downloadUpdate(const std::vector<std::string>& urls);
  void restart();
  void installNewPackage(const std::string& url);
  void runPackageInstaller();
  void offerRetry(const char* text);

  void askPermissionsAndLoad();
  void runLoadingStep(size_t stepIndex = 0);
  void fetchTables();

  void setPercent(double percent);
  void setDesc(const char* text);
  // Like setDesc(). After 10 s it says that the network is slow.
  void showWaiting(const char* text);

  TimerId slowNetworkTimer_ = 0;
};
