// Downloads, checks and unpacks updates of the lobby and of games. An update is an archive on a web
// server with its signature next to it ("update.zip.sig"). An archive without a valid signature is
// never unpacked. docs/updates.md explains how to sign one.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/file/Archive.h"
#include "module/config/Version.h"

struct Update {
  enum class Result {
    Installed,
    Missing,
    DownloadFailed,
    RefusedByCaller,  // see acceptsSignature
    InvalidArchive,   // a wrong signature, or no file below module/
    UnpackFailed
  };

  std::vector<std::string> urls;  // if a file doesn't exist, the next address is tried
  std::string archiveFile;        // where to save the archive until it is unpacked
  int maxRetries = 2;
  // Called before the archive is downloaded. If it returns false, the result is RefusedByCaller.
  std::function<bool(const std::string& signature)> acceptsSignature = {};
  std::function<void(double percent)> onDownloadProgress;
  std::function<void()> onDownloaded;
  UnpackProgress onUnpackProgress = {};
  std::function<void(Result)> onEnded;
};

// The addresses of an update for a client with this installed version (0.0 if it has none): first
// the archive with only the changes since then, if the major version is the same, then the full
// one.
std::vector<std::string> updateUrls(const std::string& folder, const Version& installedVersion,
                                    const Version& offeredVersion);

// Downloads and installs an update. The signature also covers the archive's path on the server,
// which contains the version. So nobody can offer an old archive as a new one. Stops if the owner
// is deleted.
void installUpdate(const Update& update, const Object* owner);
