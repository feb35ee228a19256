// An amount that the player has and does not see yet, because a show is about to reveal it. Whoever
// runs the show keeps this; it is given back once, at the latest when the show is gone:
//   coins_ = data().player.hold(Grow::GOLD, win);
#pragma once

#include <cstdint>
#include <utility>

#include "engine/core/Object.h"

class PlayerStore;

class Hold {
 public:
  Hold() = default;
  Hold(PlayerStore& player, int growId, int64_t amount);
  Hold(Hold&& other) noexcept { swap(other); }
  Hold& operator=(Hold other) noexcept {
    swap(other);
    return *this;
  }
  ~Hold() { giveBack(); }

  void giveBack();  // now

 private:
  void swap(Hold& other) noexcept {
    std::swap(player_, other.player_);
    std::swap(growId_, other.growId_);
    std::swap(amount_, other.amount_);
  }

  Weak<PlayerStore> player_;
  int growId_ = 0;
  int64_t amount_ = 0;
};
