// Takes off the cannon skin and the wings of the player when their time is over.
//   expiryWatch_.watch([this] { return ownSeat().skinId; }, [this] { request another skin });
//   expiryWatch_.check();  // call this each second while no prop is active
#pragma once

#include <functional>
#include <vector>

class ExpiryWatch {
 public:
  // `getEquippedId` returns the grow id of the equipped item, or 0. `requestRemoval` asks the
  // server to remove it. It is called only once for each item.
  void watch(std::function<int()> getEquippedId, std::function<void()> requestRemoval) {
    slots_.push_back({std::move(getEquippedId), std::move(requestRemoval)});
  }
  void check();

 private:
  static bool isExpired(int growId);  // false for items that the player owns forever or doesn't own
  struct EquipmentSlot {
    std::function<int()> getEquippedId;
    std::function<void()> requestRemoval;
    int requestedRemovalId = 0;  // the item for which `requestRemoval` was called
  };
  std::vector<EquipmentSlot> slots_;
};
