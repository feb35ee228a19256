// Downloads files. Tries again a few times if the network fails. A file appears at its path only
// when it is complete. Then, or if it failed, `done` is called.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/core/Scheduler.h"
#include "engine/net/Http.h"

class DownloadManager : public Object {
 public:
  struct Download {
    std::string url, path;
    int maxRetries = 2;                     // how often to try again
    double retryDelay = 2, timeout = 1000;  // seconds
    double idleTimeout = 30;     // seconds without data; a proxy may first scan an archive
    size_t maxBytes = SIZE_MAX;  // the maximum size in bytes
    std::function<void(double percent)> onProgress = {};
    // Called instead of `done` if the server has no such file.
    std::function<void()> onFileMissing = {};
  };
  using Id = uint64_t;

  Id startDownload(Download download, const Object* owner,
                   std::function<void(bool isDownloaded)> done);
  void stopDownload(Id id);  // `done` isn't called

 private:
  struct RunningDownload {
    Download download;
    AliveCheck owner;
    std::function<void(bool)> done;
    int retryCount = 0;
    HttpId requestId = 0;
    TimerId retryTimer = 0;
  };
  RunningDownload* findIfOwnerAlive(Id id);
  void sendRequest(Id id);
  void retryLater(Id id, double delay);
  void handleReply(Id id, const HttpReply& reply);
  void finish(Id id, bool isDownloaded, const Value& errorFields = {});

  std::map<Id, RunningDownload> downloads_;
  Id lastId_ = 0;
};

DownloadManager& downloadManager();
