#include "module/kelpora/script/guns/Locks.h"

#include <algorithm>

#include "module/kelpora/script/fish/FishField.h"

// Null if the fish is out of reach. It may be a little outside of the visible area.
Fish* Locks::find(int64_t id) const {
  constexpr float kBeyond = 45;
  Fish* fish = room_.part<FishField>()->find(id);
  if (!fish || !fish->isInView()) return nullptr;
  const Rect shown = room_.fieldView.visibleArea();
  const Vec2 at = fish->aim();
  const float out =
      std::max({shown.x - at.x, at.x - shown.right(), shown.y - at.y, at.y - shown.top()});
  return out < kBeyond ? fish : nullptr;
}

void Locks::mark(int64_t id, bool locked) const {
  if (Fish* fish = room_.part<FishField>()->find(id)) fish->isLocked = locked;
}

std::vector<Fish*> Locks::aim(size_t barrels) {
  while (fish_.size() > barrels) {
    mark(fish_.back(), false);
    fish_.pop_back();
  }
  fish_.resize(barrels);
  std::vector<Fish*> best, aimed;
  for (int64_t& id : fish_) {
    Fish* fish = find(id);
    if (!fish) {
      mark(id, false);
      if (best.empty()) best = room_.part<FishField>()->lockTargets(barrels, true);
      const auto isFree = [&](const Fish* one) { return !std::ranges::count(fish_, one->id); };
      const auto free = std::ranges::find_if(best, isFree);
      if (best.empty()) return {};
      fish = free == best.end() ? best.front() : *free;
      id = fish->id;
    }
    fish->isLocked = true;
    aimed.push_back(fish);
  }
  return aimed;
}

void Locks::take(Fish& fish) {
  if (fish_.empty()) fish_.resize(1);
  int64_t& id = fish_[next_++ % fish_.size()];
  mark(id, false);
  id = fish.id;
}

void Locks::rest() {
  for (const int64_t id : fish_) mark(id, false);
}
