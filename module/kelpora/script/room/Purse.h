// A seat's coins. The server's number counts at once; a win that a show is about to reveal is held
// back until then, by whoever runs the show:
//   win_ = seat.purse.hold(win);
// Given back once, at the latest when the holder goes. A new record of the player brings a new
// purse, and old holds no longer matter to it.
#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <utility>

class HeldCoins {
 public:
  HeldCoins() = default;
  HeldCoins(HeldCoins&& other) noexcept { swap(other); }
  HeldCoins& operator=(HeldCoins other) noexcept {
    swap(other);
    return *this;
  }
  ~HeldCoins() { giveBack(); }

  int64_t amount() const { return amount_; }
  void giveBack() { give(amount_); }  // now
  void give(int64_t part) {           // so much of it, as its coins land
    part = std::min(part, amount_);
    amount_ -= part;
    if (const auto held = held_.lock()) *held -= part;
  }

 private:
  friend class Purse;
  HeldCoins(const std::shared_ptr<int64_t>& held, int64_t amount) : held_(held), amount_(amount) {
    *held += amount;
  }
  void swap(HeldCoins& other) noexcept {
    held_.swap(other.held_);
    std::swap(amount_, other.amount_);
  }

  std::weak_ptr<int64_t> held_;
  int64_t amount_ = 0;
};

class Purse {
 public:
  explicit Purse(int64_t gold = 0) : gold(gold) {}
  Purse(Purse&&) = default;
  Purse& operator=(Purse&&) = default;

  int64_t gold;  // as the server said last
  int64_t shown() const { return gold - *held_; }
  [[nodiscard]] HeldCoins hold(int64_t amount) { return {held_, std::max<int64_t>(amount, 0)}; }

 private:
  std::shared_ptr<int64_t> held_ = std::make_shared<int64_t>(0);
};
