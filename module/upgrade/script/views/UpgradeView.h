// The first screen: carries the client from its start to the lobby. Agreement, splash, start-up
// configuration, then whatever that asks for: an update archive and a restart, a new package, or
// the loading and the login screen.
#pragma once

#include "module/upgrade/script/managers/UpgradeManager.h"
#include "module/upgrade/script/mvc/ViewBase.h"

class UpgradeView : public ViewBase {
 public:
  UpgradeView() : ViewBase("upgrade/res/main/LayerMain.csb") {}

 protected:
  void onCreate() override;

 private:
  void showNotice();
  void showServers();
  void splash();

  void start();
  void fetchConfig(const std::string& host, bool fallbackLeft);
  void decide();

  void download(const std::string& url, const std::string& file, std::function<void()> done);
  void applyArchive(const UpgradeManager::Decision& decision);
  void install(const UpgradeManager::Decision& decision);
  void restart();
  void newPackage(const std::string& url);
  void retryLater(const char* text);

  void askPermissions();
  void load();
  void loadStep(size_t step);
  void fetchTables();
  void enterLobby();

  void showDownload(bool shown);
  void setPercent(double percent);
  void setDesc(std::string_view text);
};
