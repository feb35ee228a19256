// Items that a player can equip, some for a limited time: cannon skins and wings.
#pragma once

#include <algorithm>
#include <array>
#include <string>
#include <string_view>
#include <vector>

// How the player gets it: free, for a rank, bought in two ways, in an event, or with a VIP level.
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
template <class Kind>
std::vector<const Kind*> wardrobe(const std::vector<Kind>& records) {
  std::vector<const Kind*> sorted;
  for (const Kind& record : records) sorted.push_back(&record);
  std::ranges::stable_sort(sorted, [](auto* a, auto* b) { return isSortedBefore(*a, *b); });
  return sorted;
}
