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
    int retry = 2;                     // how often to try again
    double delay = 2, timeout = 1000;  // seconds
    double idleTimeout = 30;           // seconds without data; a proxy may first scan an archive
    size_t longest = SIZE_MAX;         // the maximum size in bytes
    std::function<void(double percent)> progress = {};
    std::function<void()> missing = {};  // called instead of `done` if the server has no such file
  };
  using Id = uint64_t;

  Id startDownload(Download download, const Object* owner, std::function<void(bool arrived)> done);
  void stopDownload(Id id);  // `done` isn't called

 private:
  struct Running {
    Download download;
    AliveCheck owner;
    std::function<void(bool)> done;
    int times = 0;
    HttpId request = 0;
    TimerId pause = 0;
  };
  Running* wanted(Id id);
  void attempt(Id id);
  void again(Id id, double delay);
  void answered(Id id, const HttpReply& reply);
  void finish(Id id, bool arrived, const Value& error = {});

  std::map<Id, Running> running_;
  Id last_ = 0;
};

DownloadManager& downloadManager();
