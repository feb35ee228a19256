#include "module/public/script/utils/Purse.h"

#include <algorithm>

#include "engine/core/Clock.h"

Purse::Purse(int64_t amount, std::function<void()> changed)
    : amount_(amount), held_(std::make_shared<Held>()) {
  held_->changed = std::move(changed);
}

// The count of a permanent item is negative. So the result is limited to 0 only if something is
// held back.
int64_t Purse::shown() const {
  return held_->amount ? std::max<int64_t>(0, amount_ - held_->amount) : amount_;
}

void Purse::set(int64_t amount) {
  if (amount == amount_) return;
  recentGain_ = std::max<int64_t>(0, amount - std::exchange(amount_, amount));
  changedAt_ = steadySeconds();
}

void Purse::setTotal(int64_t total) {
  constexpr double kMaxMessageDelay = 30;  // between a total and the message about it
  const double now = steadySeconds();
  while (!changes_.empty() && now - changes_.front().at > kMaxMessageDelay) changes_.pop_front();
  if (total != amount_) changes_.push_back({now, total - amount_});
  set(total);
}

bool Purse::add(int64_t change, double requestTime) {
  for (TotalChange& totalChange : changes_) {
    if (totalChange.at < requestTime) continue;
    const int64_t counted =
        std::clamp(totalChange.change, std::min<int64_t>(0, change), std::max<int64_t>(0, change));
    totalChange.change -= counted;
    change -= counted;
  }
  if (!change) return false;
  set(std::max<int64_t>(0, amount_ + change));
  return true;
}

void Purse::excludeFromAdd() {
  if (!changes_.empty()) changes_.back().change = 0;
}

int64_t Purse::recentGain() const {
  constexpr double kRecentSeconds = 1;
  return steadySeconds() - changedAt_ > kRecentSeconds ? 0 : recentGain_;
}

Hold Purse::hold(int64_t amount) {
  Hold hold(std::max<int64_t>(0, amount));
  hold.purse_ = held_;
  hold.held_ = std::min(hold.amount_, recentGain());
  recentGain_ -= hold.held_;
  held_->add(hold.held_);
  return hold;
}

void Purse::Held::add(int64_t change) {
  amount += change;
  if (changed && change) changed();
}

void Hold::release(int64_t released) {
  amount_ -= std::min(released, amount_);
  const int64_t previous = std::exchange(held_, std::min(held_, amount_));
  if (const auto purse = purse_.lock()) purse->add(held_ - previous);
}

void Hold::swap(Hold& other) noexcept {
  purse_.swap(other.purse_);
  std::swap(amount_, other.amount_);
  std::swap(held_, other.held_);
}
