#include "module/kelpora/script/room/Bounty.h"

#include <algorithm>

#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"

void Bounty::begin(const std::vector<Target>& targets, int ownSeat) {
  end();
  targets_ = targets;
  for (const Target& target : targets)
    if (ownSeat >= 0) done_.at(ownSeat).push_back(target.done);
}

void Bounty::setProgress(int seat, int kind, int done) {
  const int index = indexOf(kind);
  if (index < 0) return;
  done_.at(seat).resize(targets_.size());
  done_.at(seat)[index] = done;
}

// A king fish counts as one of the gold fish that it belongs to.
int Bounty::indexOf(int kind) const {
  const auto found =
      std::ranges::find(targets_, tables().fish.getGoldFishIdByGoldKingFishId(kind), &Target::kind);
  return found == targets_.end() ? -1 : int(found - targets_.begin());
}

std::vector<Bounty::Target> Bounty::targets(int seat) const {
  std::vector<Target> targets = targets_;
  const std::vector<int> done = seat < 0 ? std::vector<int>() : done_.at(seat);  // no seat yet
  for (size_t i = 0; i < targets.size(); ++i)
    targets[i].done = i < done.size() ? std::clamp(done[i], 0, targets[i].count) : 0;
  return targets;
}

bool Bounty::wants(int seat, int kind) const {
  const int index = indexOf(kind);
  return index >= 0 && targets(seat)[index].isOpen();
}

bool Bounty::caught(int seat, int kind, int count) {
  if (!wants(seat, kind)) return false;
  done_.at(seat).resize(targets_.size());
  done_.at(seat)[indexOf(kind)] += count;
  return true;
}

std::vector<Bounty::Place> Bounty::ranking() const {
  std::vector<Place> places;
  for (int seat = 0; seat < int(done_.size()); ++seat) {
    int64_t sum = 0;
    for (const Target& target : targets(seat))
      if (const FishKind* kind = tables().fish.getRecordById(target.kind))
        sum += int64_t(target.done) * kind->point;
    if (sum > 0) places.push_back({0, seat, sum});
  }
  std::ranges::stable_sort(places, std::greater{}, &Place::sum);
  for (size_t i = 0; i < places.size(); ++i)
    places[i].rank = i == 0                               ? 1
                     : places[i].sum == places[i - 1].sum ? places[i - 1].rank
                                                          : places[i - 1].rank + 1;
  return places;
}
