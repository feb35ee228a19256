/*
 * Decides at the start whether the program restarts, needs a new package, updates the lobby or
 * simply goes on. For this it keeps a record of versions in kVersionsFile, which tells at the next
 * start whether the downloaded modules still fit the installed package. checkUpdate() first
 * deletes those that don't and only then compares versions with the server. After an installation,
 * onUpdateInstalled() brings the record up to date. The methods that change the record read it
 * first and write it back whole, so that the fields of the others survive.
 */
#include "module/upgrade/script/UpgradeManager.h"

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
#include "module/upgrade/script/SignedArchive.h"

namespace {

const std::string kVersionsFile = "update/config_update.json";

// Modules that a package can contain besides the lobby. Each can be updated.
const char* const kGameModules[] = {"kelpora",         "activetopic",   "activetopic_2",
                                    "activetopic_3",   "activetopic_4", "actsmalltopic_1",
                                    "actsmalltopic_2", "elftopic",      "vdq"};
// The modules that make up the lobby. They are deleted together, since they belong to one version;
// hall2 carries the version file for all of them.
const char* const kHallModules[] = {"config", "game", "hall2", "public", "sdk", "upgrade"};

std::string moduleUpdateFolder(std::string_view module) {
  return "update/module/" + std::string(module) + "/";
}

// The version of a module in the installed package. Null if the package doesn't contain it.
Value moduleVersionInPackage(std::string_view module) {
  return files().readJson(paths().moduleFolder + std::string(module) + "/version.json");
}

// A module and its version, saved as "kelpora_5_4". Parsed from the end, since the name of a module
// may also end in a number.
struct SavedModule {
  std::string name;
  Value version;

  explicit SavedModule(const std::string& entry) : name(entry) {
    const auto parts = split(entry, "_");
    // An entry without two numbers at its end keeps its full text as the name and has no version,
    // for example "activetopic_2", which has only two parts.
    if (parts.size() < 3 || !isOnlyNumber(parts.back()) || !isOnlyNumber(parts.end()[-2])) return;
    version = Version::parse(parts.end()[-2] + "." + parts.back()).toRecord();
    // Cuts off both numbers and their underscores: "activetopic_2_5_4" has 17 characters, and 17 -
    // 1 - 1 - 2 leaves the 13 of "activetopic_2".
    name.resize(entry.size() - parts.back().size() - parts.end()[-2].size() - 2);
  }
};

// Lists only modules that are in the package. Without versions, the entries are bare names, which
// removeOutdatedGameUpdates() takes as outdated.
Value packagedGameModules(bool withVersions) {
  Value list = Value::list();
  for (const std::string module : kGameModules)
    if (const Value version = moduleVersionInPackage(module))
      list.push(withVersions
                    ? module + "_" + version["major"].toText() + "_" + version["minor"].toText()
                    : module);
  return list;
}

void removeHallUpdate() {
  for (const char* module : kHallModules) files().removeFolder(moduleUpdateFolder(module));
}

}  // namespace

Version UpgradeManager::packageVersion() const {
  return Version::parse(host().facts.packageVersion);
}

UpgradeManager::Decision UpgradeManager::checkUpdate() {
  // Has to come first: the versions below mustn't be those of an update for another package.
  if (!canStartAfterDeletingOldUpdates()) return {Decision::Restart};
  const Version currentPackageVersion = packageVersion(), installedHallVersion = hallVersion();
  const Value& offeredPackage = serverConfig().packageConfig();
  // Only a higher major version needs a new package: 6.0 does for a client with 5.9, 5.10 doesn't.
  if (Version::parse(offeredPackage["version"].toText()).major > currentPackageVersion.major)
    return {Decision::DownloadApk, {offeredPackage["where"].toText()}};

  const Version offeredHallVersion = serverConfig().hallVersion();
  if (offeredHallVersion != Version() && offeredHallVersion < installedHallVersion)
    logInfo("the server offers lobby %s, which is older than this one",
            offeredHallVersion.text().c_str());
  // Also ends here if the server offers nothing, since 0.0 isn't newer than any version.
  if (offeredHallVersion <= installedHallVersion) return {};
  if (!config().canUpdate()) {
    logWarn("no update to %s, since module/config/update_key.pem is missing: see docs/updates.md",
            offeredHallVersion.text().c_str());
    return {};
  }
  return {Decision::DownloadZip, updateUrls("hall", installedHallVersion, offeredHallVersion)};
}

// Deletes updates that were made for another package than the installed one. Returns false if the
// program has to restart without them. If the record can't be saved, returns true: otherwise the
// program would restart forever.
bool UpgradeManager::canStartAfterDeletingOldUpdates() {
  const Value savedVersions = files().readJson(kVersionsFile);
  const Version previousPackageVersion = Version::of(savedVersions["bin"]),
                currentPackageVersion = packageVersion();
  bool isUpdateValid = true;
  // After a change of channel or major version no update fits, so all are deleted, those of games
  // included. At the first start there is no record, and nothing is deleted.
  if (savedVersions && (savedVersions["channel"].toText() != host().facts.channel ||
                        previousPackageVersion.major != currentPackageVersion.major)) {
    files().removeFolder("update/module/");
    isUpdateValid = false;
  } else if (savedVersions) {
    // Within the same major version, games and lobby are judged separately. A package that goes
    // from 5.3 to 5.4 loses its lobby update, but keeps the update of each game whose packaged
    // version is the same as before.
    removeOutdatedGameUpdates(savedVersions["list"]);
    isUpdateValid =
        previousPackageVersion.minor == currentPackageVersion.minor && savedVersions["old"] &&
        Version::of(savedVersions["old"]) == Version::of(moduleVersionInPackage("hall2"));
    if (!isUpdateValid) removeHallUpdate();
  }
  // The record has to be saved before the result is considered, so saveVersions() must stay on the
  // left: "||" would skip it otherwise. The new record matches the package, so the next start
  // finds nothing to delete and doesn't restart again.
  return !saveVersions() || isUpdateValid;
}

// Keeps the update of a game module only while the package still has the version of this module
// that the update was made for.
void UpgradeManager::removeOutdatedGameUpdates(const Value& savedModules) const {
  std::set<std::string> keptModules;
  for (const Value& entry : savedModules) {
    const SavedModule savedModule(entry.toText());
    const Value packagedVersion = moduleVersionInPackage(savedModule.name);
    // The entry "kelpora_5_4" keeps its update while the package contains 5.4. With 5.5, or if
    // either version is missing, the update is deleted.
    if (savedModule.version && packagedVersion &&
        Version::of(packagedVersion) == Version::of(savedModule.version))
      keptModules.insert(savedModule.name);
    else
      files().removeFolder(moduleUpdateFolder(savedModule.name));
  }
  // Covers modules that are in the package but were not in the record, for example because the
  // package is the first to contain them.
  for (const char* module : kGameModules)
    if (moduleVersionInPackage(module) && !keptModules.contains(module))
      files().removeFolder(moduleUpdateFolder(module));
}

bool UpgradeManager::saveVersions() const {
  Value savedVersions = files().readJson(kVersionsFile);
  const int64_t nowSeconds = wallMillis() / 1000;
  // The time of the first start is kept, while "update" changes with every save, so also at each
  // start.
  if (!savedVersions.has("install")) savedVersions.set("install", nowSeconds);
  savedVersions.set("update", nowSeconds);
  savedVersions.set("channel", host().facts.channel);
  savedVersions.set("bin", packageVersion().toRecord());
  savedVersions.set("lua", hallVersion().toRecord());
  // The lobby version inside the package, in contrast to "lua", the one in use. The next start
  // compares it with the package to see whether the lobby update still has its original base.
  savedVersions.set("old", Version::of(moduleVersionInPackage("hall2")).toRecord());
  savedVersions.set("list", packagedGameModules(true));
  return files().writeJson(kVersionsFile, savedVersions);
}

// Writes the version file if the archive didn't contain one. Otherwise the client would download
// the update again and again.
void UpgradeManager::onUpdateInstalled() const {
  const Version offeredHallVersion = serverConfig().hallVersion();
  if (hallVersion() != offeredHallVersion)
    files().writeJson(moduleUpdateFolder("hall2") + "version.json", offeredHallVersion.toRecord());
  // The update counts as valid at the next start only if the record names the present package and
  // its lobby version.
  saveVersions();
}

void UpgradeManager::forgetModuleVersions() const {
  Value savedVersions = files().readJson(kVersionsFile);
  if (!savedVersions) return;
  // Bare names make the next start delete the updates of these games. This holds only until
  // saveVersions() writes the versions again.
  savedVersions.set("list", packagedGameModules(false));
  files().writeJson(kVersionsFile, savedVersions);
}

void UpgradeManager::markFaulty(const Version& version, const std::string& signature) const {
  Value savedVersions = files().readJson(kVersionsFile), faultyVersion = version.toRecord();
  // The signature identifies the exact archive, so a corrected one with the same version isn't
  // mistaken for it. Base64 turns its bytes into text for the JSON file. Only the last faulty
  // update is remembered.
  faultyVersion.set("signature", toBase64(signature));
  savedVersions.set("faulty", faultyVersion);
  files().writeJson(kVersionsFile, savedVersions);
}

bool UpgradeManager::isKnownFaultyUpdate(const std::string& signature) const {
  return files().readJson(kVersionsFile)["faulty"]["signature"] == toBase64(signature);
}

bool UpgradeManager::checknewVersion() const {
  if (!config().isUpdateCheckOn) return false;
  const Version offeredHallVersion = serverConfig().hallVersion();
  // A new package counts even without an update key, since only lobby updates are checked with it.
  // A lobby version marked as faulty isn't reported as new, but any other newer one is.
  return Version::parse(serverConfig().packageConfig()["version"].toText()).major >
             packageVersion().major ||
         (config().canUpdate() && offeredHallVersion > hallVersion() &&
          offeredHallVersion != Version::of(files().readJson(kVersionsFile)["faulty"]));
}
