// Coins on show. What the server says counts at once; a win that a show is about to reveal is held
// back until then by whoever runs the show, and given back once, at the latest when that is gone:
//   win_ = data().player.hold(Grow::GOLD, win);
//   chest.keep(seat.purse.hold(win));  // for as long as that node is there
#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <memory>
#include <utility>

class Hold;

// What is held back of one number, by all shows together.
class HeldBack {
 public:
  explicit HeldBack(std::function<void()> changed = {})
      : sum_(std::make_shared<Sum>(std::move(changed))) {}
  HeldBack(HeldBack&&) = default;
  HeldBack& operator=(HeldBack&&) = default;

  int64_t sum() const { return sum_->amount; }
  [[nodiscard]] Hold hold(int64_t amount);

 private:
  friend class Hold;
  struct Sum {
    explicit Sum(std::function<void()> changed) : changed(std::move(changed)) {}
    void add(int64_t more) {
      amount += more;
      if (changed && more) changed();
    }
    int64_t amount = 0;
    std::function<void()> changed;
  };
  std::shared_ptr<Sum> sum_;
};

class Hold {
 public:
  Hold() = default;
  Hold(Hold&& other) noexcept { swap(other); }
  Hold& operator=(Hold other) noexcept {
    swap(other);
    return *this;
  }
  ~Hold() { giveBack(); }

  int64_t amount() const { return amount_; }
  bool matters() const { return !sum_.expired(); }  // else the number it was held of is gone
  void giveBack() { give(amount_); }                // now
  void give(int64_t part) {                         // so much of it, as its coins land
    part = std::min(part, amount_);
    amount_ -= part;
    if (const auto sum = sum_.lock()) sum->add(-part);
  }

 private:
  friend class HeldBack;
  void swap(Hold& other) noexcept {
    sum_.swap(other.sum_);
    std::swap(amount_, other.amount_);
  }

  std::weak_ptr<HeldBack::Sum> sum_;
  int64_t amount_ = 0;
};

inline Hold HeldBack::hold(int64_t amount) {
  Hold hold;
  hold.sum_ = sum_;
  hold.amount_ = std::max<int64_t>(amount, 0);
  sum_->add(hold.amount_);
  return hold;
}
