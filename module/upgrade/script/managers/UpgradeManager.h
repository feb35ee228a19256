// Knows which versions are here, and decides after each start-up configuration whether the client
// starts as it is, takes an update archive, or needs a new package. Updates lie in a folder of
// their own; what no longer fits the installed package is cleared out of it first.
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
      Restart,  // the update folder was cleared: begin again
      DownloadZip,
      DownloadApk,
    } kind = Start;
    std::vector<std::string> urls;  // the next one where one is missing
  };

  Decision checkUpdate();
  void archiveTaken() const;   // this is the offered lobby now
  void packageComing() const;  // before a new package is installed

  // An update with which the program could not start; another one may have its version.
  void markFaulty(const Version& version, const std::string& signature) const;
  bool isFaulty(const std::string& signature) const;

  Version packageVersion() const;
  bool checknewVersion() const;  // whether the server offers something newer

 private:
  bool reconcile();
  bool keepBooks() const;  // writes down what is here, after each change
  void clearGameModules(const Value& recorded) const;
};

UpgradeManager& upgradeManager();
