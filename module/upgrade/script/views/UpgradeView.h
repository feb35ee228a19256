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
  void splash();
  void checkHome();
  void showServers();

  void start();
  void fetchConfig(const std::string& server, bool canUseFallback);
  void decide();

  void showDownload(double percent);
  void downloadUpdate(const std::vector<std::string>& urls);
  void restart();
  void installNewPackage(const std::string& url);
  void installPackage();
  void offerRetry(const char* text);

  void askPermissions();
  void load(size_t step = 0);
  void fetchTables();

  void setPercent(double percent);
  void setDesc(const char* text);
  // Like setDesc(). After 10 s it says that the network is slow.
  void showWaiting(const char* text);

  TimerId slowTimer_ = 0;
};
