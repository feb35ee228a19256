// The first screen: carries the client from its start to the lobby. Agreement, splash, start-up
// configuration, then whatever that asks for: an update archive and a restart, a new package, or
// the loading and the login screen.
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
  void fetchConfig(const std::string& host, bool fallbackLeft);
  void decide();

  void showDownload(double percent);
  void applyArchive(const std::vector<std::string>& urls);
  void restart();
  void newPackage(const std::string& url);
  void installPackage();
  void offerRetry(const char* text);

  void askPermissions();
  void load(size_t step = 0);
  void fetchTables();

  void setPercent(double percent);
  void setDesc(const char* text);
  void waitFor(const char* text);  // of the network, which may be slow

  TimerId slow_ = 0;
};
