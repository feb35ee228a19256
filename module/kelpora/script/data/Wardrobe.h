// Items that a player can equip, some for a limited time: cannon skins and wings.
#pragma once

#include <algorithm>
#include <array>
#include <string>
#include <string_view>
#include <vector>

// How the player gets it: free, for a rank, bought (BUYR and BUYD), in an event, or with a VIP
// level.
enum class CannnonLockType { NONE, RANK, BUYR, BUYD, ACTIVITY, VIP };
inline auto namesOf(CannnonLockType) {
  return std::to_array<std::string_view>({"NONE", "RANK", "BUYR", "BUYD", "ACTIVITY", "VIP"});
}

struct Wearable {
  int growId = 0;
  std::string name;
  std::string level;  // unused, but older tables of operators have this column
  CannnonLockType unlockType = CannnonLockType::NONE;
  int unlockCondition = 0;  // for VIP: the necessary level

  bool isOwned() const;
};

// The order in the wardrobe: owned items first, then by unlockType, then by falling
// unlockCondition.
bool isSortedBefore(const Wearable& a, const Wearable& b);
template <class Item>
std::vector<const Item*> sortedWearables(const std::vector<Item>& records) {
  std::vector<const Item*> sorted;
  for (const Item& record : records) sorted.push_back(&record);
  std::ranges::stable_sort(sorted, [](auto* a, auto* b) { return isSortedBefore(*a, *b); });
  return sorted;
}
