// A count on show: the player's gold, one of his items, another seat's coins. What the server says
// counts at once; a win that a show is about to reveal is held back until then by whoever runs the
// show, and given back once, at the latest when that is gone:
//   win_ = data().player.hold(Grow::GOLD, win);
//   chest.keep(seat.purse().hold(win));  // for as long as that node is there
//
// Servers tell the new total before the news of a win, after it or never, and totals for other
// reasons all the time. So a total holds a win only as far as it has risen, and the rest is added.
// Only what has been counted lately can be held back.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <utility>

class Hold;

class Purse {
 public:
  // Hears of what is held and given back, not of the counts themselves.
  explicit Purse(int64_t count = 0, std::function<void()> changed = {});
  Purse(Purse&&) = default;
  Purse& operator=(Purse&&) = default;

  int64_t count() const { return count_; }
  int64_t shown() const;
  void tell(int64_t total);  // as the server counts it
  void set(int64_t count);   // as somebody here has reckoned it
  // A change that a message tells of, asked for at that moment. False when totals since then have
  // brought it already.
  bool add(int64_t change, double asked);
  void explain();  // the last total came with what it has brought: no later news hold that
  [[nodiscard]] Hold hold(int64_t amount);
  int64_t news() const;  // what has been counted lately and no show holds yet

 private:
  friend class Hold;
  struct Held {
    void add(int64_t more);
    int64_t sum = 0;
    std::function<void()> changed;
  };

  struct Told {
    double at;
    int64_t change;
  };

  int64_t count_;
  std::deque<Told> told_;  // what the last totals have changed, less what news have told of since
  int64_t news_ = 0;       // what the last change has brought, less what is held of it
  double newsAt_ = 0;
  std::shared_ptr<Held> held_;
};

// Gold that flies is told in full, though less of it may have been counted yet.
class Hold {
 public:
  Hold() = default;
  explicit Hold(int64_t amount) : amount_(amount) {}  // of nobody's purse: only to be told
  Hold(Hold&& other) noexcept { swap(other); }
  Hold& operator=(Hold other) noexcept {
    swap(other);
    return *this;
  }
  ~Hold() { giveBack(); }

  int64_t amount() const { return amount_; }
  bool matters() const { return !purse_.expired(); }  // else the purse it was held of is gone
  void giveBack() { give(amount_); }                  // now
  void give(int64_t part);                            // so much of it, as its coins land

 private:
  friend class Purse;
  void swap(Hold& other) noexcept;

  std::weak_ptr<Purse::Held> purse_;
  int64_t amount_ = 0, held_ = 0;
};
