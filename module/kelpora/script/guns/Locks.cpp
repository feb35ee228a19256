/*
 * Keeps one fish id per barrel and looks the fish up again on each call, so no pointer outlives a
 * fish that has left the field. chooseFish replaces ids that are out of reach and sets the mark
 * isLockedOn again for each fish it returns. lockOn only swaps an id, so the new fish gets its
 * mark from the next chooseFish. pause removes the marks but keeps the ids.
 */
#include "module/kelpora/script/guns/Locks.h"

#include <algorithm>

#include "module/kelpora/script/fish/FishField.h"

// Null if the fish is out of reach. It may be a little outside of the visible area.
Fish* Locks::findInReach(int64_t id) const {
  constexpr float kMaxDistance = 45;
  Fish* fish = room_.part<FishField>()->find(id);
  if (!fish || !fish->hasBeenInView()) return nullptr;
  const Rect visibleArea = room_.fieldView.visibleArea();
  const Vec2 position = fish->aimPoint();
  // Inside the area all four values are negative. With a right edge at 1000, x = 1030 gives 30 and
  // is in reach, but x = 1050 gives 50 and is not.
  const float distance = std::max({visibleArea.x - position.x, position.x - visibleArea.right(),
                                   visibleArea.y - position.y, position.y - visibleArea.top()});
  return distance < kMaxDistance ? fish : nullptr;
}

void Locks::setLocked(int64_t id, bool isLocked) const {
  if (Fish* fish = room_.part<FishField>()->find(id)) fish->isLockedOn = isLocked;
}

std::vector<Fish*> Locks::chooseFish(size_t barrelCount) {
  while (fishIdsByBarrel_.size() > barrelCount) {
    setLocked(fishIdsByBarrel_.back(), false);
    fishIdsByBarrel_.pop_back();
  }
  fishIdsByBarrel_.resize(barrelCount);
  std::vector<Fish*> candidates, aimedFish;
  for (int64_t& id : fishIdsByBarrel_) {
    Fish* fish = findInReach(id);
    if (!fish) {
      setLocked(id, false);
      if (candidates.empty())
        candidates = room_.part<FishField>()->bestLockTargets(barrelCount, true);
      // This also checks the ids of later barrels, so their fish aren't taken. If no candidate is
      // free, barrels share the first one.
      const auto isFree = [&](const Fish* candidate) {
        return !std::ranges::count(fishIdsByBarrel_, candidate->id);
      };
      const auto freeFish = std::ranges::find_if(candidates, isFree);
      if (candidates.empty()) return {};
      fish = freeFish == candidates.end() ? candidates.front() : *freeFish;
      id = fish->id;
    }
    fish->isLockedOn = true;
    aimedFish.push_back(fish);
  }
  return aimedFish;
}

void Locks::lockOn(Fish& fish) {
  if (fishIdsByBarrel_.empty()) fishIdsByBarrel_.resize(1);
  // Touches go round the barrels: with three, 0, 1, 2, then 0 again. The resize above keeps the
  // divisor from being 0.
  int64_t& id = fishIdsByBarrel_[nextBarrel_++ % fishIdsByBarrel_.size()];
  setLocked(id, false);
  id = fish.id;
}

void Locks::pause() {
  for (const int64_t id : fishIdsByBarrel_) setLocked(id, false);
}
