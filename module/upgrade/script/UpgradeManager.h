// Compares the installed versions with those that the configuration server offers. Decides whether
// the program starts as it is, downloads an update archive, or needs a new package. First it
// deletes updates that don't match the installed package.
#pragma once

#include <string>
#include <vector>

#include "engine/core/Value.h"
#include "module/config/Version.h"

class UpgradeManager {
 public:
  struct Decision {
    enum Kind {
      Start,
      Restart,  // updates were deleted
      DownloadZip,
      DownloadApk,
    } kind = Start;
    std::vector<std::string> urls;  // if a file doesn't exist, the next address is tried
  };

  Decision checkUpdate();
  void onUpdateInstalled() const;     // call this when the offered update of the lobby is installed
  void forgetModuleVersions() const;  // call this before a new package is installed

  // Remembers an update with which the program couldn't start. It is identified by its signature,
  // since a fixed update may have the same version.
  void markFaulty(const Version& version, const std::string& signature) const;
  bool isKnownFaultyUpdate(const std::string& signature) const;

  Version packageVersion() const;
  bool checknewVersion() const;  // whether the server offers a newer version

 private:
  bool canStartAfterDeletingOldUpdates();
  bool saveVersions() const;  // saves the installed versions; false if that fails
  void removeOutdatedGameUpdates(const Value& savedModules) const;
};

UpgradeManager& upgradeManager();
