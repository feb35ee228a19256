/*
 * Downloads the signature of an update, then its archive, checks the two against the public key
 * and unpacks the archive below update/. Each attempt uses the first address in the list. If a
 * file is missing there or the archive fails the check, installUpdate() starts again without that
 * address. The downloads outlast the call, so the callbacks carry their own copies of the update.
 * Its result is passed to onEnded.
 */
#include "module/upgrade/script/SignedArchive.h"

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

// Throws if the archive would change nothing, since its files aren't below module/.
void checkFolder(const std::string& archivePath) {
  const std::vector<std::string> filePaths = filesInArchive(archivePath);
  const auto isBelowModule = [](const std::string& path) { return path.starts_with("module/"); };
  // One file below module/ is enough. An empty archive isn't rejected here.
  if (!filePaths.empty() && std::ranges::none_of(filePaths, isBelowModule))
    throw std::runtime_error("no file is below module/. The first one is " + filePaths.front());
}

void install(const Update& update, const std::string& url, const Object* owner,
             const std::function<void()>& tryNextUrl) {
  // The signature covers only the path behind the server's address, so an archive can move to
  // another server without a new signature. The minimum keeps substr() from throwing if the
  // address is shorter.
  const size_t serverUrlLength =
      std::min(url.size(), serverConfig().getServerHallDownloadUrl().size());
  const std::string& archiveFile = update.archiveFile;
  const std::string signedPath = url.substr(serverUrlLength) + "\n",
                    signature = files().read(archiveFile + ".sig").value_or("");
  // The signature is in memory by now, so its file isn't needed for the check.
  files().remove(archiveFile + ".sig");
  // Shared, because the check and the result handler are separate copies but have to see the same
  // flag. It tells a rejected archive from a failure while unpacking.
  const auto isArchiveValid = std::make_shared<bool>(false);
  const auto checkArchive = [=, archivePath = files().find(archiveFile),
                             publicKey = config().publicUpdateKey] {
    // The path and a line break come first, then the archive: "hall/5.5/update.zip" has 19
    // characters, so an archive of 1000 bytes gives 1020 bytes to check. The signing side has to
    // use the same layout.
    std::string signedBytes = signedPath;  // one copy in memory, as archives are large
    signedBytes.resize(signedPath.size() + std::filesystem::file_size(archivePath));
    std::ifstream(archivePath, std::ios::binary)
        .read(signedBytes.data() + signedPath.size(),
              std::streamsize(signedBytes.size() - signedPath.size()));
    if (!hasValidSignature(signedBytes, signature, publicKey))
      throw std::runtime_error("the signature doesn't match update_key.pem");
    checkFolder(archivePath);
    *isArchiveValid = true;
  };
  // The archive is deleted in every case. Another address is tried only if the check failed; an
  // error after a passed check would not be cured by it.
  const auto handleUnpackResult = [=](const std::string& errorText) {
    files().remove(archiveFile);
    // Instead of an error, some servers send a web page for a missing file.
    if (!errorText.empty() && !*isArchiveValid && update.urls.size() > 1) return tryNextUrl();
    update.onEnded(errorText.empty() ? Update::Result::Installed
                   : *isArchiveValid ? Update::Result::UnpackFailed
                                     : Update::Result::InvalidArchive);
  };
  unpack(archiveFile, "update", owner, handleUnpackResult, update.onUnpackProgress, "version.json",
         checkArchive);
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
  const std::string fullArchiveUrl = folderUrl + "update.zip";
  // From 5.3 to 5.4, the list is "hall/5.4/5.3/update.zip" and then "hall/5.4/update.zip". From
  // 4.9 it is only the second one.
  if (installedVersion == Version() || installedVersion.major != offeredVersion.major)
    return {fullArchiveUrl};
  return {folderUrl + installedVersion.text() + "/update.zip", fullArchiveUrl};
}

void installUpdate(const Update& update, const Object* owner) {
  // Also reached when tryNextUrl() has used up the last address.
  if (update.urls.empty()) {  // in the next frame, since the caller may still be opening its screen
    scheduler().after(owner, 0, [=] { update.onEnded(Update::Result::Missing); });
    return;
  }
  const std::string url = update.urls.front(), signatureFile = update.archiveFile + ".sig";
  const auto tryNextUrl = [=] {
    Update nextAttempt = update;
    nextAttempt.urls.erase(nextAttempt.urls.begin());
    installUpdate(nextAttempt, owner);
  };
  // Common to both downloads. Only a missing file leads to the next address; any other failure
  // ends the update.
  const auto fetch = [=](DownloadManager::Download download,
                         const std::function<void()>& onFileDownloaded) {
    download.timeout = 20000;
    download.maxRetries = update.maxRetries;
    download.onFileMissing = tryNextUrl;
    downloadManager().startDownload(std::move(download), owner, [=](bool isDownloaded) {
      isDownloaded ? onFileDownloaded() : update.onEnded(Update::Result::DownloadFailed);
    });
  };
  // The signature comes first, as it is small and the caller can refuse the update by it before
  // the large download starts.
  fetch({.url = url + ".sig", .path = signatureFile, .idleTimeout = 15, .maxBytes = 1 << 20}, [=] {
    if (update.acceptsSignature &&
        !update.acceptsSignature(files().read(signatureFile).value_or("")))
      return update.onEnded(Update::Result::RefusedByCaller);
    // Calculated as an int: 512 << 20 is 536,870,912 and fits, but 2048 << 20 would overflow.
    constexpr size_t kMaxArchiveBytes = 512 << 20;  // limited, since it is checked in memory
    fetch({.url = url,
           .path = update.archiveFile,
           .maxBytes = kMaxArchiveBytes,
           .onProgress = update.onDownloadProgress},
          [=] {
            // Called without a test, like onEnded, so both have to be set. An empty std::function
            // would throw.
            update.onDownloaded();
            install(update, url, owner, tryNextUrl);
          });
  });
}
