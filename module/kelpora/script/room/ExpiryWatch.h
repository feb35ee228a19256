// Takes off the cannon skin and the wings of the player when their time is over.
//   watch_.watch([this] { return ownSeat().skinId; }, [this] { request another skin });
//   watch_.look();  // call this each second while no prop is active
#pragma once

#include <functional>
#include <vector>

class ExpiryWatch {
 public:
  // `worn` returns the grow id of the equipped item, or 0. `takeOff` asks the server to remove it.
  // It is called only once for each item.
  void watch(std::function<int()> worn, std::function<void()> takeOff) {
    things_.push_back({std::move(worn), std::move(takeOff)});
  }
  void look();

 private:
  static bool isOver(int growId);  // false for items that the player owns forever or doesn't own
  struct Thing {
    std::function<int()> worn;
    std::function<void()> takeOff;
    int taken = 0;
  };
  std::vector<Thing> things_;
};
