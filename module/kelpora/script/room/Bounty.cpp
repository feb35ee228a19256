#include "module/kelpora/script/room/Bounty.h"

#include <algorithm>

#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"

void Bounty::begin(const std::vector<Target>& targets, int ownSeat) {
  end();
  targets_ = targets;
  for (const Target& target : targets)
    if (ownSeat >= 0) caughtCounts_.at(ownSeat).push_back(target.caught);
}

void Bounty::setProgress(int seat, int kind, int count) {
  const int index = indexOf(kind);
  if (index < 0) return;
  caughtCounts_.at(seat).resize(targets_.size());
  caughtCounts_.at(seat)[index] = count;
}

// A king fish counts as one of the gold fish that it belongs to.
int Bounty::indexOf(int kind) const {
  const auto found =
      std::ranges::find(targets_, tables().fish.getGoldFishIdByGoldKingFishId(kind), &Target::kind);
  return found == targets_.end() ? -1 : int(found - targets_.begin());
}

std::vector<Bounty::Target> Bounty::targets(int seat) const {
  std::vector<Target> targets = targets_;
  const std::vector<int> counts =
      seat < 0 ? std::vector<int>() : caughtCounts_.at(seat);  // no seat yet
  for (size_t i = 0; i < targets.size(); ++i)
    targets[i].caught = i < counts.size() ? std::clamp(counts[i], 0, targets[i].needed) : 0;
  return targets;
}

bool Bounty::wants(int seat, int kind) const {
  const int index = indexOf(kind);
  return index >= 0 && targets(seat)[index].isOpen();
}

bool Bounty::caught(int seat, int kind, int count) {
  if (!wants(seat, kind)) return false;
  caughtCounts_.at(seat).resize(targets_.size());
  caughtCounts_.at(seat)[indexOf(kind)] += count;
  return true;
}

std::vector<Bounty::Place> Bounty::ranking() const {
  std::vector<Place> places;
  for (int seat = 0; seat < int(caughtCounts_.size()); ++seat) {
    int64_t value = 0;
    for (const Target& target : targets(seat))
      if (const FishKind* kind = tables().fish.getRecordById(target.kind))
        value += int64_t(target.caught) * kind->point;
    if (value > 0) places.push_back({0, seat, value});
  }
  std::ranges::stable_sort(places, std::greater{}, &Place::value);
  for (size_t i = 0; i < places.size(); ++i)
    places[i].rank = i == 0                                   ? 1
                     : places[i].value == places[i - 1].value ? places[i - 1].rank
                                                              : places[i - 1].rank + 1;
  return places;
}
