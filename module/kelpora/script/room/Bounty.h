// The bounty: for a limited time all players hunt the same few kinds of fish. The player with the
// most valuable catch wins.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

class Bounty {
 public:
  struct Target {
    int kind = 0, needed = 0, caught = 0;

    bool isOpen() const { return caught < needed; }
  };
  struct Place {
    int rank, seat;
    int64_t value;
  };

  // The targets contain the progress of the player's own seat, which is -1 if he has none. For the
  // other seats, call setProgress().
  void begin(const std::vector<Target>& targets, int ownSeat);
  void end() { *this = {}; }
  bool isRunning() const { return !targets_.empty(); }

  void setProgress(int seat, int kind, int count);
  void leave(int seat) { caughtCounts_.at(seat) = {}; }
  // Counts a caught fish. Returns whether the seat still needed one of this kind.
  bool caught(int seat, int kind, int count = 1);
  // Whether the seat still needs fish of this kind.
  bool wants(int seat, int kind) const;

  std::vector<Target> targets(int seat) const;
  // Without seats that have caught nothing. Equal sums share a rank.
  std::vector<Place> ranking() const;

  double totalSeconds = 0, secondsLeft = 0;  // in seconds

 private:
  int indexOf(int kind) const;  // -1 if it isn't a target

  std::vector<Target> targets_;
  std::array<std::vector<int>, 4> caughtCounts_;
};
