// The bounty: for a time all seats hunt the same few kinds of fish, and the one with the most
// valuable catch wins.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

class Bounty {
 public:
  struct Target {
    int kind = 0, count = 0, done = 0;

    bool isOpen() const { return done < count; }
  };
  struct Place {
    int rank, seat;
    int64_t sum;
  };

  // The own seat may have caught some already; of the others their records tell.
  void begin(const std::vector<Target>& targets, int ownSeat);
  void end() { *this = {}; }
  bool isRunning() const { return !targets_.empty(); }

  void setProgress(int seat, int kind, int done);
  void leave(int seat) { done_.at(seat) = {}; }
  bool caught(int seat, int kind, int count = 1);  // true when it was wanted
  bool wants(int seat, int kind) const;            // still

  std::vector<Target> targets(int seat) const;
  std::vector<Place> ranking() const;  // equal catches share a rank; who has none has no place

  double totalTime = 0, left = 0;  // s

 private:
  int indexOf(int kind) const;  // -1: it is not wanted

  std::vector<Target> targets_;
  std::array<std::vector<int>, 4> done_;
};
