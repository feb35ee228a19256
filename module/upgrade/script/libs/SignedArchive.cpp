#include "module/upgrade/script/libs/SignedArchive.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <stdexcept>

#include "engine/codec/Signature.h"
#include "engine/core/Log.h"
#include "engine/core/Scheduler.h"
#include "engine/file/Files.h"
#include "module/config/config.h"
#include "module/sdk/network/DownloadManager.h"
#include "module/sdk/network/ServerConfigManager.h"

namespace {

void install(const Update& update, const std::string& url, const Object* owner,
             const std::function<void()>& next) {
  const size_t server = std::min(url.size(), serverConfig().getServerHallDownloadUrl().size());
  const std::string& archive = update.file;
  const std::string place = url.substr(server) + "\n",
                    signature = files().read(archive + ".sig").value_or("");
  files().remove(archive + ".sig");
  const auto isOurs = std::make_shared<bool>(false);
  const auto check = [=, path = files().find(archive), key = config().updateKey] {
    std::string bytes = place;  // one copy in memory, as archives are large
    bytes.resize(place.size() + std::filesystem::file_size(path));
    std::ifstream(path, std::ios::binary)
        .read(bytes.data() + place.size(), std::streamsize(bytes.size() - place.size()));
    *isOurs = isSigned(bytes, signature, key);
    if (!*isOurs) throw std::runtime_error("the signature doesn't match update_key.pem");
  };
  const auto unpacked = [=](const std::string& failure) {
    files().remove(archive);
    // Instead of an error, some servers send a web page for a missing file.
    if (!failure.empty() && !*isOurs && update.urls.size() > 1) return next();
    update.ended(failure.empty() ? Update::Result::Installed
                 : *isOurs       ? Update::Result::Broken
                                 : Update::Result::NotSigned);
  };
  unpack(archive, "update", owner, unpacked, update.unpacking, "version.json", check);
}

}  // namespace

std::vector<std::string> updateUrls(const std::string& folder, const Version& here,
                                    const Version& offered) {
  const std::string server = serverConfig().getServerHallDownloadUrl();
  if (server.empty()) {
    logWarn("no update to %s %s, since the configuration has no hall.where", folder.c_str(),
            offered.text().c_str());
    return {};
  }
  const std::string place = server + folder + "/" + offered.text() + "/";
  const std::string whole = place + "update.zip";
  if (here == Version() || here.major != offered.major) return {whole};
  return {place + here.text() + "/update.zip", whole};
}

void installUpdate(const Update& update, const Object* owner) {
  if (update.urls.empty()) {  // in the next frame, since the caller may still be opening its screen
    scheduler().after(owner, 0, [=] { update.ended(Update::Result::Missing); });
    return;
  }
  const std::string url = update.urls.front(), signature = update.file + ".sig";
  const auto missing = [=] {
    Update rest = update;
    rest.urls.erase(rest.urls.begin());
    installUpdate(rest, owner);
  };
  const auto fetch = [=](DownloadManager::Download file, const std::function<void()>& next) {
    file.timeout = 20000;
    file.retry = update.retry;
    file.missing = missing;
    downloadManager().startDownload(std::move(file), owner, [=](bool arrived) {
      arrived ? next() : update.ended(Update::Result::DownloadFailed);
    });
  };
  fetch({.url = url + ".sig", .path = signature, .idleTimeout = 15, .longest = 1 << 20}, [=] {
    if (update.accepts && !update.accepts(files().read(signature).value_or("")))
      return update.ended(Update::Result::Refused);
    constexpr size_t kLongest = 512 << 20;  // bytes; limited, since it is checked in memory
    fetch({.url = url, .path = update.file, .longest = kLongest, .progress = update.progress}, [=] {
      update.arrived();
      install(update, url, owner, missing);
    });
  });
}
