// An amount that the player sees: his gold, one of his items, or the coins of another player.
//
// The server reports a win before the animation that reveals it. So the win is added to amount() at
// once, but the animation holds it back from shown() until it has ended:
//   win_ = data().player.hold(Grow::GOLD, win);
//   chest.keepUntilRemoved(seat.purse().hold(win));  // until that node is removed
//
// A server may send the new total before the message about the win, after it, or never. To count a
// win only once, add() leaves out what totals have already added. And hold() holds back at most
// what was added in the last second.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <utility>

class Hold;

class Purse {
 public:
  // `changed` is called when something is held back or released, but not when the count changes.
  explicit Purse(int64_t amount = 0, std::function<void()> changed = {});
  Purse(Purse&&) = default;
  Purse& operator=(Purse&&) = default;

  int64_t amount() const { return amount_; }
  int64_t shown() const;         // without what is held back
  void setTotal(int64_t total);  // sent by the server
  void set(int64_t amount);      // calculated here
  // Adds a change that a message reports. `requestTime` is the time of the request. False if the
  // totals since then already contain the change.
  bool add(int64_t change, double requestTime);
  void excludeFromAdd();  // the last total came with its reason: add() ignores it
  [[nodiscard]] Hold hold(int64_t amount);
  int64_t recentGain() const;  // what was added in the last second and isn't held back

 private:
  friend class Hold;
  struct Held {
    void add(int64_t change);
    int64_t amount = 0;
    std::function<void()> changed;
  };

  struct TotalChange {
    double at;
    int64_t change;
  };

  int64_t amount_;
  std::deque<TotalChange> changes_;  // by the last totals, without what add() has found in them
  int64_t recentGain_ = 0;           // what the last change has added, without what is held back
  double changedAt_ = 0;
  std::shared_ptr<Held> held_;
};

// Holds back a win until it is released or deleted. amount() is the whole win, for texts and flying
// coins, even if the purse contains only a part of it yet.
class Hold {
 public:
  Hold() = default;
  explicit Hold(int64_t amount) : amount_(amount) {}  // without a purse, only for amount()
  Hold(Hold&& other) noexcept { swap(other); }
  Hold& operator=(Hold other) noexcept {
    swap(other);
    return *this;
  }
  ~Hold() { releaseAll(); }

  int64_t amount() const { return amount_; }
  bool hasPurse() const { return !purse_.expired(); }  // false: its purse was deleted
  void releaseAll() { release(amount_); }              // releases all of it
  void release(int64_t released);  // releases a part, for example when a coin lands

 private:
  friend class Purse;
  void swap(Hold& other) noexcept;

  std::weak_ptr<Purse::Held> purse_;
  int64_t amount_ = 0, held_ = 0;
};
