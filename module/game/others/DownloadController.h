// Files that will be needed. Those that nobody waits for yet come one at a time, while the network
// is good; one that the player waits for starts at once and pushes them aside.
#pragma once

#include <list>

#include "module/sdk/network/DownloadManager.h"

class DownloadController : public Object {
 public:
  DownloadController();

  struct Wish {
    std::string url, path;
    bool byPlayer = false;
    bool on4G = false;                            // else it waits for a network that costs nothing
    std::function<void(bool arrived)> done = {};  // failure is told to the player only
    std::function<void(double percent)> progress = {};
  };
  void add(Wish wish);  // in place of an earlier one of its kind for the same address
  void remove(const std::string& url);

 private:
  struct Item {
    Wish wish;
    DownloadManager::Id transfer = 0;  // none: it waits
  };

  void startNext();
  void start(Item& item);
  void stop(Item& item);
  void finish(const Item& item);
  void removeIf(const std::function<bool(const Wish& wish)>& test);

  std::list<Item> items_;
};
