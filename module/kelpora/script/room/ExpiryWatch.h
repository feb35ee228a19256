// Takes off what the player wears once its time is over: cannon skin and wings.
//   expiry_.watch([this] { return ownSeat().skinId; }, [this] { switch back, and say so });
//   expiry_.look();   each second, while no prop runs
#pragma once

#include <functional>
#include <vector>

class ExpiryWatch {
 public:
  // What is worn, by its grow id, and how to take it off. That is done once; then it is the
  // server's turn.
  void watch(std::function<int()> worn, std::function<void()> takeOff) {
    things_.push_back({std::move(worn), std::move(takeOff)});
  }
  void look();

 private:
  static bool isOver(int growId);  // false for what is owned for ever, and for what is not owned
  struct Thing {
    std::function<int()> worn;
    std::function<void()> takeOff;
    int taken = 0;
  };
  std::vector<Thing> things_;
};
