/*
 * Keeps the amount of a purse and the part of it that is still hidden from the player. Totals and
 * messages both end in set(), which remembers the latest gain; holdBack() takes its share from
 * that gain. The sum of what is held back is shared with the HeldBackWin objects, which have only
 * a weak pointer to it and so may outlive the purse.
 */
#include "module/public/script/utils/Purse.h"

#include <algorithm>

#include "engine/core/Clock.h"

Purse::Purse(int64_t amount, std::function<void()> onHeldBackChange)
    : amount_(amount), heldBackTotal_(std::make_shared<HeldBackTotal>()) {
  heldBackTotal_->onChange = std::move(onHeldBackChange);
}

// The amount of a permanent item is negative. So the result is limited to 0 only if something is
// held back.
int64_t Purse::shownAmount() const {
  return heldBackTotal_->amount ? std::max<int64_t>(0, amount_ - heldBackTotal_->amount) : amount_;
}

void Purse::set(int64_t amount) {
  const int64_t change = amount - std::exchange(amount_, amount);
  if (change <= 0) return;  // a shot doesn't reduce the win before it
  recentGain_ = change;
  gainedAt_ = steadySeconds();
}

void Purse::setServerTotal(int64_t total) {
  constexpr double kMaxMessageDelay = 30;  // between a total and the message about it
  const double now = steadySeconds();
  while (!totalChanges_.empty() && now - totalChanges_.front().receivedAt > kMaxMessageDelay)
    totalChanges_.pop_front();
  // The difference must be taken before set() overwrites amount_.
  if (total != amount_) totalChanges_.push_back({now, total - amount_});
  set(total);
}

bool Purse::add(int64_t addedAmount, double requestedAt) {
  for (TotalChange& totalChange : totalChanges_) {
    if (totalChange.receivedAt < requestedAt) continue;
    // If a total has added 500 since the request and a message reports 800, 500 are left out and
    // 300 added. A message about 300 adds nothing and leaves 200 for later ones. Changes with
    // opposite signs don't cancel each other: the clamp gives 0.
    const int64_t alreadyAdded =
        std::clamp(totalChange.unreportedAmount, std::min<int64_t>(0, addedAmount),
                   std::max<int64_t>(0, addedAmount));
    totalChange.unreportedAmount -= alreadyAdded;
    addedAmount -= alreadyAdded;
  }
  if (!addedAmount) return false;
  set(std::max<int64_t>(0, amount_ + addedAmount));
  return true;
}

void Purse::expectNoMessageForLastTotal() {
  if (!totalChanges_.empty()) totalChanges_.back().unreportedAmount = 0;
}

int64_t Purse::recentGain() const {
  constexpr double kRecentSeconds = 1;
  return steadySeconds() - gainedAt_ > kRecentSeconds ? 0 : recentGain_;
}

HeldBackWin Purse::holdBack(int64_t amount) {
  HeldBackWin heldBackWin(std::max<int64_t>(0, amount));
  heldBackWin.heldBackTotal_ = heldBackTotal_;
  // For a win of 500 after a gain of 300, amount() is 500 but only 300 are held back.
  heldBackWin.heldBackAmount_ = std::min(heldBackWin.unreleasedAmount_, recentGain());
  // The same gain can't be held back twice.
  recentGain_ -= heldBackWin.heldBackAmount_;
  heldBackTotal_->add(heldBackWin.heldBackAmount_);
  return heldBackWin;
}

void Purse::HeldBackTotal::add(int64_t change) {
  amount += change;
  if (onChange && change) onChange();
}

void HeldBackWin::release(int64_t releasedAmount) {
  unreleasedAmount_ -= std::min(releasedAmount, unreleasedAmount_);
  // The part that isn't in the purse is released first. With 500 unreleased and 300 held back,
  // releasing 100 changes nothing in the purse; releasing 200 more leaves 200 held back.
  const int64_t previousHeldBackAmount =
      std::exchange(heldBackAmount_, std::min(heldBackAmount_, unreleasedAmount_));
  if (const auto heldBackTotal = heldBackTotal_.lock())
    heldBackTotal->add(heldBackAmount_ - previousHeldBackAmount);
}

void HeldBackWin::swap(HeldBackWin& other) noexcept {
  // After a move the source is empty and releases nothing. In an assignment, the previous win ends
  // up in the parameter and is released with it.
  heldBackTotal_.swap(other.heldBackTotal_);
  std::swap(unreleasedAmount_, other.unreleasedAmount_);
  std::swap(heldBackAmount_, other.heldBackAmount_);
}
