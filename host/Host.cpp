/*
 * Keeps track of the current host, and builds the shared operations on call() and openInBrowser(),
 * which derived classes supply. Each host remembers the one before it, so hosts have to be
 * destroyed in the reverse order of their creation.
 */
#include "host/Host.h"

#include <algorithm>
#include <filesystem>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"

namespace {

Host* currentHost = nullptr;

bool isWebAddress(const std::string& url) {
  const auto urlStart = lower(url.substr(0, 8));
  // As unsigned values, the bytes of UTF-8 letters are above 127 and pass. As negative chars they
  // would fail c > ' '.
  return (urlStart.starts_with("http://") || urlStart == "https://") &&
         std::all_of(url.begin(), url.end(), [](unsigned char c) { return c > ' ' && c != 127; });
}

}  // namespace

Host::Host(HostFacts facts) : facts(std::move(facts)), previousHost_(currentHost) {
  currentHost = this;
}

Host::~Host() { currentHost = previousHost_; }

bool Host::installPackage(const std::string& path) {
  using std::filesystem::perms;
  // If the permissions can't be changed, the installer is still called.
  std::error_code ignored;
  // Others also need access to the folder, or they couldn't reach the file in it.
  std::filesystem::permissions(std::filesystem::path(path).parent_path(),
                               perms::others_read | perms::others_exec,
                               std::filesystem::perm_options::add, ignored);
  std::filesystem::permissions(path, perms::others_read, std::filesystem::perm_options::add,
                               ignored);
  return call("installApk", path).has_value();
}

bool Host::openUrl(const std::string& url) {
  if (isWebAddress(url)) return openInBrowser(url);
  logWarn("not a web address: %.40s", url.c_str());
  return false;
}

void Host::reportError(const std::string& message) {
  call("reportScriptError", {{"message", message}, {"traceback", ""}});
}

void Host::setCrashUser(const std::string& userId) { call("setCrashUser", userId); }

Host& host() {
  if (!currentHost) throw ProgramError("there is no Host: create one first");
  return *currentHost;
}
