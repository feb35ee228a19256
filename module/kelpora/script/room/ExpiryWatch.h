// Takes off the cannon skin and the wings of the player when their time is over.
//   watch_.watch([this] { return ownSeat().skinId; }, [this] { request another skin });
//   watch_.check();  // call this each second while no prop is active
#pragma once

#include <functional>
#include <vector>

class ExpiryWatch {
 public:
  // `equippedId` returns the grow id of the equipped item, or 0. `takeOff` asks the server to
  // remove it. It is called only once for each item.
  void watch(std::function<int()> equippedId, std::function<void()> takeOff) {
    items_.push_back({std::move(equippedId), std::move(takeOff)});
  }
  void check();

 private:
  static bool isExpired(int growId);  // false for items that the player owns forever or doesn't own
  struct Item {
    std::function<int()> equippedId;
    std::function<void()> takeOff;
    int removedId = 0;
  };
  std::vector<Item> items_;
};
