#include "module/public/script/utils/Purse.h"

#include <algorithm>

#include "engine/core/Clock.h"

Purse::Purse(int64_t count, std::function<void()> changed)
    : count_(count), held_(std::make_shared<Held>()) {
  held_->changed = std::move(changed);
}

// The count of a permanent item is negative. So the result is limited to 0 only if something is
// held back.
int64_t Purse::shown() const {
  return held_->sum ? std::max<int64_t>(0, count_ - held_->sum) : count_;
}

void Purse::set(int64_t count) {
  if (count == count_) return;
  recentGain_ = std::max<int64_t>(0, count - std::exchange(count_, count));
  changedAt_ = steadySeconds();
}

void Purse::setTotal(int64_t total) {
  constexpr double kLongest = 30;  // seconds that a message may arrive after its total
  const double now = steadySeconds();
  while (!changes_.empty() && now - changes_.front().at > kLongest) changes_.pop_front();
  if (total != count_) changes_.push_back({now, total - count_});
  set(total);
}

bool Purse::add(int64_t change, double requestTime) {
  for (TotalChange& total : changes_) {
    if (total.at < requestTime) continue;
    const int64_t part =
        std::clamp(total.change, std::min<int64_t>(0, change), std::max<int64_t>(0, change));
    total.change -= part;
    change -= part;
  }
  if (!change) return false;
  set(std::max<int64_t>(0, count_ + change));
  return true;
}

void Purse::excludeFromAdd() {
  if (!changes_.empty()) changes_.back().change = 0;
}

int64_t Purse::recentGain() const {
  constexpr double kLately = 1;
  return steadySeconds() - changedAt_ > kLately ? 0 : recentGain_;
}

Hold Purse::hold(int64_t amount) {
  Hold hold(std::max<int64_t>(0, amount));
  hold.purse_ = held_;
  hold.held_ = std::min(hold.amount_, recentGain());
  recentGain_ -= hold.held_;
  held_->add(hold.held_);
  return hold;
}

void Purse::Held::add(int64_t more) {
  sum += more;
  if (changed && more) changed();
}

void Hold::release(int64_t part) {
  amount_ -= std::min(part, amount_);
  const int64_t before = std::exchange(held_, std::min(held_, amount_));
  if (const auto purse = purse_.lock()) purse->add(held_ - before);
}

void Hold::swap(Hold& other) noexcept {
  purse_.swap(other.purse_);
  std::swap(amount_, other.amount_);
  std::swap(held_, other.held_);
}
