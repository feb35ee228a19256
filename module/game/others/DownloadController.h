// Downloads files that a game needs later, one after the other, while there is a free or fast
// network. A file that the player waits for is downloaded immediately, and interrupts the others.
#pragma once

#include <list>

#include "module/sdk/network/DownloadManager.h"

class DownloadController : public Object {
 public:
  DownloadController();

  struct DownloadRequest {
    std::string url, path;
    bool isUrgent = false;                           // the player waits for it
    bool allows4G = false;                           // also over 4G, otherwise only over Wi-Fi
    std::function<void(bool hasArrived)> done = {};  // called with false only if isUrgent
    std::function<void(double percent)> onProgress = {};
  };
  void add(DownloadRequest request);  // replaces an earlier one with the same address and isUrgent
  void remove(const std::string& url);

 private:
  struct Download {
    DownloadRequest request;
    DownloadManager::Id downloadId = 0;  // 0 while it waits
  };

  void startNext();
  void start(Download& download);
  void stop(Download& download);
  void handleDownloadEnd(const Download& download);
  void removeIf(const std::function<bool(const DownloadRequest& request)>& test);

  std::list<Download> downloads_;
};
