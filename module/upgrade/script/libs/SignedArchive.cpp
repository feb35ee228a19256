/*
 * Builds the addresses of an update and installs from the first usable one. installUpdate works on
 * the front of update.urls: it downloads the signature, then the archive, and passes on to
 * install, which checks the archive and unpacks it. A missing file, or an archive that fails the
 * check while addresses remain, starts the same path again without the front address. The caller
 * learns the result through update.ended.
 */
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
             const std::function<void()>& tryNextUrl) {
  // The signature covers the path after the server's address, such as hall/5.6/5.4/update.zip,
  // then a line break and the bytes of the archive. Taking the smaller length keeps substr from
  // throwing if the address is shorter.
  const size_t serverLength =
      std::min(url.size(), serverConfig().getServerHallDownloadUrl().size());
  const std::string& archive = update.file;
  const std::string signedPath = url.substr(serverLength) + "\n",
                    signature = files().read(archive + ".sig").value_or("");
  files().remove(archive + ".sig");
  // Shared, because both callbacks hold copies of what they capture, and handleUnpacked has to see
  // what checkSignature found.
  const auto isSignatureValid = std::make_shared<bool>(false);
  const auto checkSignature = [=, path = files().find(archive), key = config().updateKey] {
    std::string bytes = signedPath;  // one copy in memory, as archives are large
    bytes.resize(signedPath.size() + std::filesystem::file_size(path));
    std::ifstream(path, std::ios::binary)
        .read(bytes.data() + signedPath.size(), std::streamsize(bytes.size() - signedPath.size()));
    *isSignatureValid = isSigned(bytes, signature, key);
    if (!*isSignatureValid) throw std::runtime_error("the signature doesn't match update_key.pem");
  };
  // An empty failure means success. If the signature is valid but unpacking fails, the result is
  // Broken and no further address is tried. The count has to exceed 1, since the front address is
  // the one just used.
  const auto handleUnpacked = [=](const std::string& failure) {
    files().remove(archive);
    // Instead of an error, some servers send a web page for a missing file.
    if (!failure.empty() && !*isSignatureValid && update.urls.size() > 1) return tryNextUrl();
    update.ended(failure.empty()     ? Update::Result::Installed
                 : *isSignatureValid ? Update::Result::Broken
                                     : Update::Result::NotSigned);
  };
  unpack(archive, "update", owner, handleUnpacked, update.unpacking, "version.json",
         checkSignature);
}

}  // namespace

std::vector<std::string> updateUrls(const std::string& folder, const Version& installedVersion,
                                    const Version& offeredVersion) {
  const std::string serverUrl = serverConfig().getServerHallDownloadUrl();
  if (serverUrl.empty()) {
    logWarn("no update to %s %s, since the configuration has no hall.where", folder.c_str(),
            offeredVersion.text().c_str());
    return {};
  }
  const std::string folderUrl = serverUrl + folder + "/" + offeredVersion.text() + "/";
  const std::string fullArchive = folderUrl + "update.zip";
  // From 5.4 to 5.6 the list is 5.6/5.4/update.zip, then 5.6/update.zip. With nothing installed,
  // or from 4.9 to 5.6, it holds only the full archive.
  if (installedVersion == Version() || installedVersion.major != offeredVersion.major)
    return {fullArchive};
  return {folderUrl + installedVersion.text() + "/update.zip", fullArchive};
}

void installUpdate(const Update& update, const Object* owner) {
  if (update.urls.empty()) {  // in the next frame, since the caller may still be opening its screen
    scheduler().after(owner, 0, [=] { update.ended(Update::Result::Missing); });
    return;
  }
  const std::string url = update.urls.front(), signature = update.file + ".sig";
  const auto tryNextUrl = [=] {
    Update remaining = update;
    remaining.urls.erase(remaining.urls.begin());
    installUpdate(remaining, owner);
  };
  // A file that the server doesn't have leads to the next address, while a failed download ends
  // the update.
  const auto fetch = [=](DownloadManager::Download file, const std::function<void()>& downloaded) {
    file.timeout = 20000;
    file.maxRetries = update.maxRetries;
    file.missing = tryNextUrl;
    downloadManager().startDownload(std::move(file), owner, [=](bool arrived) {
      arrived ? downloaded() : update.ended(Update::Result::DownloadFailed);
    });
  };
  fetch({.url = url + ".sig", .path = signature, .idleTimeout = 15, .maxBytes = 1 << 20}, [=] {
    if (update.accepts && !update.accepts(files().read(signature).value_or("")))
      return update.ended(Update::Result::Refused);
    constexpr size_t kMaxArchiveBytes = 512 << 20;  // limited, since it is checked in memory
    fetch({.url = url,
           .path = update.file,
           .maxBytes = kMaxArchiveBytes,
           .progress = update.progress},
          [=] {
            // Unlike accepts, arrived and ended are called without a check, so the caller has to
            // set both.
            update.arrived();
            install(update, url, owner, tryNextUrl);
          });
  });
}
