// Brings a file from the web to a path, and tries again for a while when the network fails. The
// file appears when it is whole; the caller hears once whether it is there.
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
    int retry = 2;
    double delay = 2, timeout = 1000;  // seconds
    double idleTimeout = 30;           // without data; a proxy may scan an archive first
    size_t longest = SIZE_MAX;         // bytes; else the disk sets the end
    std::function<void(double percent)> progress = {};
    std::function<void()> missing = {};  // in place of a failure: an answer without the file
  };
  using Id = uint64_t;

  Id startDownload(Download download, const Object* owner, std::function<void(bool arrived)> done);
  void stopDownload(Id id);  // nobody hears of it any more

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
