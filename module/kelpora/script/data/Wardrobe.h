// What a player wears in a room and may own for a time: cannon skins and wings.
#pragma once

#include <algorithm>
#include <array>
#include <string>
#include <string_view>
#include <vector>

// How it is obtained: free, for a rank, bought, in an event, with a VIP level.
enum class CannnonLockType { NONE, RANK, BUYR, BUYD, ACTIVITY, VIP };
inline auto namesOf(CannnonLockType) {
  return std::to_array<std::string_view>({"NONE", "RANK", "BUYR", "BUYD", "ACTIVITY", "VIP"});
}

struct Wearable {
  int growId = 0;
  std::string name;
  std::string level;  // unused, but older tables of operators have this column
  CannnonLockType unlockType = CannnonLockType::NONE;
  int unlockCondition = 0;  // with VIP the level that it takes

  bool isOwned() const;
};

// As the wardrobe shows them: what is owned first, then by the way to obtain it, and of those what
// takes most before the rest.
bool standsBefore(const Wearable& a, const Wearable& b);
template <class Kind>
std::vector<const Kind*> wardrobe(const std::vector<Kind>& records) {
  std::vector<const Kind*> order;
  for (const Kind& record : records) order.push_back(&record);
  std::ranges::stable_sort(order, [](auto* a, auto* b) { return standsBefore(*a, *b); });
  return order;
}
