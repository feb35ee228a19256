// The bounty: for a limited time all players hunt the same few kinds of fish. The player with the
// most valuable catch wins.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

class Bounty {
 public:
  struct CatchTarget {  // races use it for their tasks, too
    int kindId = 0, neededCount = 0, caughtCount = 0;

    bool isIncomplete() const { return caughtCount < neededCount; }
  };
  struct RankedSeat {
    int rank, seatNumber;
    int64_t catchValue;
  };

  // The targets contain the progress of the player's own seat. Its number is -1 if he has no seat.
  // For the other seats, call setCaughtCount().
  void begin(const std::vector<CatchTarget>& targets, int ownSeatNumber);
  void end() { *this = {}; }
  bool isRunning() const { return !targets_.empty(); }

  void setCaughtCount(int seatNumber, int kindId, int caughtCount);
  void clearSeat(int seatNumber) { caughtCounts_.at(seatNumber) = {}; }
  // Counts a caught fish. Returns whether the seat still needed one of this kind.
  bool countCatch(int seatNumber, int kindId, int count = 1);
  // Whether the seat still needs fish of this kind.
  bool isFishNeeded(int seatNumber, int kindId) const;

  // With the progress of this seat.
  std::vector<CatchTarget> targets(int seatNumber) const;
  // Without seats that have caught nothing. Equal values share a rank.
  std::vector<RankedSeat> ranking() const;

  double totalSeconds = 0, secondsLeft = 0;

 private:
  int targetIndexOf(int kindId) const;  // -1 if it isn't a target

  std::vector<CatchTarget> targets_;
  std::array<std::vector<int>, 4> caughtCounts_;  // for each seat, in the order of the targets
};
