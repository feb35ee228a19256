/*
 * Counts for each seat how many fish of the target kinds it has caught, and ranks the seats by the
 * value of that. The counts of a seat are matched to the targets by index, and its list may be
 * empty or shorter than theirs. targets() evens this out, so isFishNeeded() and ranking() read the
 * counts through it.
 */
#include "module/kelpora/script/room/Bounty.h"

#include <algorithm>

#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"

void Bounty::begin(const std::vector<CatchTarget>& targets, int ownSeatNumber) {
  // end() resets the whole object, including totalSeconds and secondsLeft, so these must be set
  // after begin().
  end();
  targets_ = targets;
  for (const CatchTarget& target : targets)
    if (ownSeatNumber >= 0) caughtCounts_.at(ownSeatNumber).push_back(target.caughtCount);
}

void Bounty::setCaughtCount(int seatNumber, int kindId, int caughtCount) {
  const int index = targetIndexOf(kindId);
  if (index < 0) return;
  // The list may still be empty; resize() fills it with zeros so that the index exists.
  caughtCounts_.at(seatNumber).resize(targets_.size());
  caughtCounts_.at(seatNumber)[index] = caughtCount;
}

// A king fish counts as one of the gold fish that it belongs to.
int Bounty::targetIndexOf(int kindId) const {
  const auto found = std::ranges::find(
      targets_, tables().fish.getGoldFishIdByGoldKingFishId(kindId), &CatchTarget::kindId);
  return found == targets_.end() ? -1 : int(found - targets_.begin());
}

std::vector<Bounty::CatchTarget> Bounty::targets(int seatNumber) const {
  std::vector<CatchTarget> targets = targets_;
  // Without a seat, nothing is counted.
  const std::vector<int> counts =
      seatNumber < 0 ? std::vector<int>() : caughtCounts_.at(seatNumber);
  // Missing counts become 0 and surplus ones are capped: 7 caught of 5 needed gives 5.
  for (size_t i = 0; i < targets.size(); ++i)
    targets[i].caughtCount =
        i < counts.size() ? std::clamp(counts[i], 0, targets[i].neededCount) : 0;
  return targets;
}

bool Bounty::isFishNeeded(int seatNumber, int kindId) const {
  const int index = targetIndexOf(kindId);
  // The index is tested first, since -1 must not reach the list.
  return index >= 0 && targets(seatNumber)[index].isIncomplete();
}

bool Bounty::countCatch(int seatNumber, int kindId, int count) {
  if (!isFishNeeded(seatNumber, kindId)) return false;
  caughtCounts_.at(seatNumber).resize(targets_.size());
  // One call can pass the goal: 4 of 5 plus 3 stores 7, which targets() still reports as 5.
  caughtCounts_.at(seatNumber)[targetIndexOf(kindId)] += count;
  return true;
}

std::vector<Bounty::RankedSeat> Bounty::ranking() const {
  std::vector<RankedSeat> seats;
  for (int seatNumber = 0; seatNumber < int(caughtCounts_.size()); ++seatNumber) {
    int64_t catchValue = 0;
    for (const CatchTarget& target : targets(seatNumber))
      if (const FishKind* kind = tables().fish.getRecordById(target.kindId))
        catchValue += int64_t(target.caughtCount) * kind->baseValue;
    // The rank is a placeholder until the seats are sorted.
    if (catchValue > 0) seats.push_back({0, seatNumber, catchValue});
  }
  std::ranges::stable_sort(seats, std::greater{}, &RankedSeat::catchValue);
  // Ranks have no gaps after a tie: values of 900, 500, 500 and 200 get 1, 2, 2 and 3.
  for (size_t i = 0; i < seats.size(); ++i)
    seats[i].rank = i == 0                                           ? 1
                    : seats[i].catchValue == seats[i - 1].catchValue ? seats[i - 1].rank
                                                                     : seats[i - 1].rank + 1;
  return seats;
}
