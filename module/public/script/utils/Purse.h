// An amount that the player sees: his gold, one of his items, or the coins of another player. So a
// player has a purse for each kind of item.
//
// The server reports a win before the animation that reveals it. So the win is added to amount() at
// once, but the animation holds it back from shownAmount() until it has ended:
//   win_ = data().player.holdBack(Grow::GOLD, win);
//   chest.keepUntilRemoved(seat.purse().holdBack(win));  // until that node is removed
//
// A server may send the new total before the message about the win, after it, or never. To count a
// win only once, add() leaves out what totals have already added. And holdBack() holds back at most
// what was added in the last second.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <utility>

class HeldBackWin;

class Purse {
 public:
  // `onHeldBackChange` is called when something is held back or released, but not when
  // amount() changes.
  explicit Purse(int64_t amount = 0, std::function<void()> onHeldBackChange = {});
  Purse(Purse&&) = default;
  Purse& operator=(Purse&&) = default;

  int64_t amount() const { return amount_; }
  int64_t shownAmount() const;         // without what is held back
  void setServerTotal(int64_t total);  // sent by the server
  void set(int64_t amount);            // calculated here
  // Adds a change that a message reports. `requestedAt` is the time of the request. False if the
  // totals since then already contain the change.
  bool add(int64_t addedAmount, double requestedAt);
  // For a total whose change no later message reports: add() then ignores that change.
  void expectNoMessageForLastTotal();
  [[nodiscard]] HeldBackWin holdBack(int64_t amount);
  int64_t recentGain() const;  // what was added in the last second and isn't held back

 private:
  friend class HeldBackWin;
  struct HeldBackTotal {  // of all wins that are held back
    void add(int64_t change);
    int64_t amount = 0;
    std::function<void()> onChange;
  };

  struct TotalChange {
    double receivedAt;
    int64_t unreportedAmount;  // what no message has reported to add() yet
  };

  int64_t amount_;
  std::deque<TotalChange> totalChanges_;  // by the last totals
  int64_t recentGain_ = 0;                // what was added last, without what is held back
  double gainedAt_ = 0;
  std::shared_ptr<HeldBackTotal> heldBackTotal_;
};

// Holds back a win until it is released or deleted. amount() is the win without what was released,
// for texts and flying coins. The purse may contain only a part of it yet.
class HeldBackWin {
 public:
  HeldBackWin() = default;
  // Without a purse, only for amount().
  explicit HeldBackWin(int64_t amount) : unreleasedAmount_(amount) {}
  HeldBackWin(HeldBackWin&& other) noexcept { swap(other); }
  HeldBackWin& operator=(HeldBackWin other) noexcept {
    swap(other);
    return *this;
  }
  ~HeldBackWin() { releaseAll(); }

  int64_t amount() const { return unreleasedAmount_; }
  bool isPurseAlive() const { return !heldBackTotal_.expired(); }  // false: its purse was deleted
  void releaseAll() { release(unreleasedAmount_); }                // releases all of it
  void release(int64_t releasedAmount);  // releases a part, for example when a coin lands

 private:
  friend class Purse;
  void swap(HeldBackWin& other) noexcept;

  std::weak_ptr<Purse::HeldBackTotal> heldBackTotal_;
  int64_t unreleasedAmount_ = 0, heldBackAmount_ = 0;
};
