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

const std::string kBooks = "update/config_update.json";

// Modules that a package can contain besides the lobby. Each can be updated.
const char* const kGameModules[] = {"kelpora",         "activetopic",   "activetopic_2",
                                    "activetopic_3",   "activetopic_4", "actsmalltopic_1",
                                    "actsmalltopic_2", "elftopic",      "vdq"};
const char* const kHallModules[] = {"config", "game", "hall2", "public", "sdk", "upgrade"};

std::string updated(std::string_view folder) {
  return "update/module/" + std::string(folder) + "/";
}

// The version of a module in the installed package. Null if the package doesn't contain it.
Value packed(std::string_view module) {
  return files().readJson(paths().module + std::string(module) + "/version.json");
}

// A module and its version, saved as "kelpora_5_4". Parsed from the end, since the name of a module
// may also end in a number.
struct Recorded {
  std::string module;
  Value version;

  explicit Recorded(const std::string& entry) : module(entry) {
    const auto parts = split(entry, "_");
    if (parts.size() < 3 || !isOnlyNumber(parts.back()) || !isOnlyNumber(parts.end()[-2])) return;
    version = Version::parse(parts.end()[-2] + "." + parts.back()).record();
    module.resize(entry.size() - parts.back().size() - parts.end()[-2].size() - 2);
  }
};

Value moduleList(bool withVersions) {
  Value list = Value::list();
  for (const std::string module : kGameModules)
    if (const Value version = packed(module))
      list.push(withVersions
                    ? module + "_" + version["major"].toText() + "_" + version["minor"].toText()
                    : module);
  return list;
}

void clearHall() {
  for (const char* module : kHallModules) files().removeFolder(updated(module));
}

}  // namespace

Version UpgradeManager::packageVersion() const {
  return Version::parse(host().facts.packageVersion);
}

UpgradeManager::Decision UpgradeManager::checkUpdate() {
  if (!deleteOldUpdates()) return {Decision::Restart};
  const Version package = packageVersion(), hall = hallVersion();
  const Value& bin = serverConfig().bin();
  if (Version::parse(bin["version"].toText()).major > package.major)
    return {Decision::DownloadApk, {bin["where"].toText()}};

  const Version offered = serverConfig().hallVersion();
  if (offered < hall)
    logInfo("the server offers lobby %s, which is older than this one", offered.text().c_str());
  if (offered <= hall) return {};
  if (!config().canUpdate()) {
    logWarn("no update to %s, since module/config/update_key.pem is missing: see docs/updates.md",
            offered.text().c_str());
    return {};
  }
  return {Decision::DownloadZip, updateUrls("hall", hall, offered)};
}

// Deletes updates that were made for another package than the installed one. Returns false if the
// program has to restart without them. If the record can't be saved, returns true: otherwise the
// program would restart forever.
bool UpgradeManager::deleteOldUpdates() {
  const Value books = files().readJson(kBooks);
  const Version before = Version::of(books["bin"]), now = packageVersion();
  bool fits = true;
  if (books && (books["channel"].toText() != host().facts.channel || before.major != now.major)) {
    files().removeFolder("update/module/");
    fits = false;
  } else if (books) {
    clearGameModules(books["list"]);
    fits = before.minor == now.minor && books["old"] &&
           Version::of(books["old"]) == Version::of(packed("hall2"));
    if (!fits) clearHall();
  }
  return !saveVersions() || fits;
}

// Keeps the update of a game module only while the package still has the version of this module
// that the update was made for.
void UpgradeManager::clearGameModules(const Value& recorded) const {
  std::set<std::string> kept;
  for (const Value& entry : recorded) {
    const Recorded known(entry.toText());
    const Value now = packed(known.module);
    if (known.version && now && Version::of(now) == Version::of(known.version))
      kept.insert(known.module);
    else
      files().removeFolder(updated(known.module));
  }
  for (const char* module : kGameModules)
    if (packed(module) && !kept.contains(module)) files().removeFolder(updated(module));
}

bool UpgradeManager::saveVersions() const {
  Value books = files().readJson(kBooks);
  const int64_t now = wallMillis() / 1000;
  if (!books.has("install")) books.set("install", now);
  books.set("update", now);
  books.set("channel", host().facts.channel);
  books.set("bin", packageVersion().record());
  books.set("lua", hallVersion().record());
  books.set("old", Version::of(packed("hall2")).record());
  books.set("list", moduleList(true));
  return files().writeJson(kBooks, books);
}

// Writes the version file if the archive didn't contain one. Otherwise the client would download
// the update again and again.
void UpgradeManager::onUpdateInstalled() const {
  const Version offered = serverConfig().hallVersion();
  if (hallVersion() != offered)
    files().writeJson(updated("hall2") + "version.json", offered.record());
  saveVersions();
}

void UpgradeManager::beforeNewPackage() const {
  Value books = files().readJson(kBooks);
  if (!books) return;
  books.set("list", moduleList(false));
  files().writeJson(kBooks, books);
}

void UpgradeManager::markFaulty(const Version& version, const std::string& signature) const {
  Value books = files().readJson(kBooks), faulty = version.record();
  faulty.set("signature", toBase64(signature));
  books.set("faulty", faulty);
  files().writeJson(kBooks, books);
}

bool UpgradeManager::isFaulty(const std::string& signature) const {
  return files().readJson(kBooks)["faulty"]["signature"] == toBase64(signature);
}

bool UpgradeManager::checknewVersion() const {
  if (!config().checkUpdates) return false;
  const Version offered = serverConfig().hallVersion();
  return Version::parse(serverConfig().bin()["version"].toText()).major > packageVersion().major ||
         (config().canUpdate() && offered > hallVersion() &&
          offered != Version::of(files().readJson(kBooks)["faulty"]));
}
