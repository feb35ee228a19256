// Downloads files that a game needs later, one after the other, while there is a free or fast
// network. A file that the player waits for is downloaded immediately, and interrupts the others.
#pragma once

#include <list>

#include "module/sdk/network/DownloadManager.h"

class DownloadController : public Object {
 public:
  DownloadController();

  struct Wish {
    std::string url, path;
    bool byPlayer = false;                        // the player waits for it
    bool on4G = false;                            // also over 4G, otherwise only over Wi-Fi
    std::function<void(bool arrived)> done = {};  // called with false only if byPlayer
    std::function<void(double percent)> progress = {};
  };
  void add(Wish wish);  // replaces an earlier one with the same address and byPlayer
  void remove(const std::string& url);

 private:
  struct Item {
    Wish wish;
    DownloadManager::Id downloadId = 0;  // 0 while it waits
  };

  void startNext();
  void start(Item& item);
  void stop(Item& item);
  void finish(const Item& item);
  void removeIf(const std::function<bool(const Wish& wish)>& test);

  std::list<Item> downloads_;
};
