#include "module/upgrade/script/managers/UpgradeManager.h"

#include <set>

#include "engine/codec/Digest.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "host/Host.h"
#include "module/config/config.h"
#include "module/public/script/utils/Validate.h"
#include "module/sdk/network/ServerConfigManager.h"
#include "module/upgrade/script/libs/SignedArchive.h"

namespace {

const std::string kVersionsFile = "update/config_update.json";

// Modules that a package can contain besides the lobby. Each can be updated.
const char* const kGameModules[] = {"kelpora",         "activetopic",   "activetopic_2",
                                    "activetopic_3",   "activetopic_4", "actsmalltopic_1",
                                    "actsmalltopic_2", "elftopic",      "vdq"};
const char* const kHallModules[] = {"config", "game", "hall2", "public", "sdk", "upgrade"};

std::string updateFolder(std::string_view folder) {
  return "update/module/" + std::string(folder) + "/";
}

// The version of a module in the installed package. Null if the package doesn't contain it.
Value packagedVersion(std::string_view module) {
  return files().readJson(paths().module + std::string(module) + "/version.json");
}

// A module and its version, saved as "kelpora_5_4". Parsed from the end, since the name of a module
// may also end in a number.
struct SavedModule {
  std::string module;
  Value version;

  explicit SavedModule(const std::string& entry) : module(entry) {
    const auto parts = split(entry, "_");
    if (parts.size() < 3 || !isOnlyNumber(parts.back()) || !isOnlyNumber(parts.end()[-2])) return;
    version = Version::parse(parts.end()[-2] + "." + parts.back()).record();
    module.resize(entry.size() - parts.back().size() - parts.end()[-2].size() - 2);
  }
};

Value moduleList(bool withVersions) {
  Value list = Value::list();
  for (const std::string module : kGameModules)
    if (const Value version = packagedVersion(module))
      list.push(withVersions
                    ? module + "_" + version["major"].toText() + "_" + version["minor"].toText()
                    : module);
  return list;
}

void removeHallUpdate() {
  for (const char* module : kHallModules) files().removeFolder(updateFolder(module));
}

}  // namespace

Version UpgradeManager::packageVersion() const {
  return Version::parse(host().facts.packageVersion);
}

UpgradeManager::Decision UpgradeManager::checkUpdate() {
  if (!deleteOldUpdates()) return {Decision::Restart};
  const Version currentPackage = packageVersion(), installedVersion = hallVersion();
  const Value& bin = serverConfig().bin();
  if (Version::parse(bin["version"].toText()).major > currentPackage.major)
    return {Decision::DownloadApk, {bin["where"].toText()}};

  const Version offeredVersion = serverConfig().hallVersion();
  if (offeredVersion < installedVersion)
    logInfo("the server offers lobby %s, which is older than this one",
            offeredVersion.text().c_str());
  if (offeredVersion <= installedVersion) return {};
  if (!config().canUpdate()) {
    logWarn("no update to %s, since module/config/update_key.pem is missing: see docs/updates.md",
            offeredVersion.text().c_str());
    return {};
  }
  return {Decision::DownloadZip, updateUrls("hall", installedVersion, offeredVersion)};
}

// Deletes updates that were made for another package than the installed one. Returns false if the
// program has to restart without them. If the record can't be saved, returns true: otherwise the
// program would restart forever.
bool UpgradeManager::deleteOldUpdates() {
  const Value savedVersions = files().readJson(kVersionsFile);
  const Version previousPackage = Version::of(savedVersions["bin"]),
                currentPackage = packageVersion();
  bool isUpdateValid = true;
  if (savedVersions && (savedVersions["channel"].toText() != host().facts.channel ||
                        previousPackage.major != currentPackage.major)) {
    files().removeFolder("update/module/");
    isUpdateValid = false;
  } else if (savedVersions) {
    removeGameUpdates(savedVersions["list"]);
    isUpdateValid = previousPackage.minor == currentPackage.minor && savedVersions["old"] &&
                    Version::of(savedVersions["old"]) == Version::of(packagedVersion("hall2"));
    if (!isUpdateValid) removeHallUpdate();
  }
  return !saveVersions() || isUpdateValid;
}

// Keeps the update of a game module only while the package still has the version of this module
// that the update was made for.
void UpgradeManager::removeGameUpdates(const Value& savedModules) const {
  std::set<std::string> keptModules;
  for (const Value& entry : savedModules) {
    const SavedModule savedModule(entry.toText());
    const Value currentVersion = packagedVersion(savedModule.module);
    if (savedModule.version && currentVersion &&
        Version::of(currentVersion) == Version::of(savedModule.version))
      keptModules.insert(savedModule.module);
    else
      files().removeFolder(updateFolder(savedModule.module));
  }
  for (const char* module : kGameModules)
    if (packagedVersion(module) && !keptModules.contains(module))
      files().removeFolder(updateFolder(module));
}

bool UpgradeManager::saveVersions() const {
  Value savedVersions = files().readJson(kVersionsFile);
  const int64_t nowSeconds = wallMillis() / 1000;
  if (!savedVersions.has("install")) savedVersions.set("install", nowSeconds);
  savedVersions.set("update", nowSeconds);
  savedVersions.set("channel", host().facts.channel);
  savedVersions.set("bin", packageVersion().record());
  savedVersions.set("lua", hallVersion().record());
  savedVersions.set("old", Version::of(packagedVersion("hall2")).record());
  savedVersions.set("list", moduleList(true));
  return files().writeJson(kVersionsFile, savedVersions);
}

// Writes the version file if the archive didn't contain one. Otherwise the client would download
// the update again and again.
void UpgradeManager::onUpdateInstalled() const {
  const Version offeredVersion = serverConfig().hallVersion();
  if (hallVersion() != offeredVersion)
    files().writeJson(updateFolder("hall2") + "version.json", offeredVersion.record());
  saveVersions();
}

void UpgradeManager::beforeNewPackage() const {
  Value savedVersions = files().readJson(kVersionsFile);
  if (!savedVersions) return;
  savedVersions.set("list", moduleList(false));
  files().writeJson(kVersionsFile, savedVersions);
}

void UpgradeManager::markFaulty(const Version& version, const std::string& signature) const {
  Value savedVersions = files().readJson(kVersionsFile), faultyVersion = version.record();
  faultyVersion.set("signature", toBase64(signature));
  savedVersions.set("faulty", faultyVersion);
  files().writeJson(kVersionsFile, savedVersions);
}

bool UpgradeManager::isFaulty(const std::string& signature) const {
  return files().readJson(kVersionsFile)["faulty"]["signature"] == toBase64(signature);
}

bool UpgradeManager::checknewVersion() const {
  if (!config().checkUpdates) return false;
  const Version offeredVersion = serverConfig().hallVersion();
  return Version::parse(serverConfig().bin()["version"].toText()).major > packageVersion().major ||
         (config().canUpdate() && offeredVersion > hallVersion() &&
          offeredVersion != Version::of(files().readJson(kVersionsFile)["faulty"]));
}
