// For what the game in play has one of. The game owns it as a member; it is reached by a function
// of its name, and gone with the game.
//   struct Tables : GameSingleton<const Tables> { … };
//   inline const Tables& tables() { return Tables::inPlay(); }
#pragma once

#include "engine/core/Errors.h"

template <class Only>
class GameSingleton {
 public:
  static Only& inPlay() {
    if (only_) return static_cast<Only&>(*only_);
    throw ProgramError("the fishing game is not played now");
  }

 protected:
  GameSingleton() { only_ = this; }
  GameSingleton(const GameSingleton&) = delete;
  ~GameSingleton() {  // the next visit may have begun already
    if (only_ == this) only_ = nullptr;
  }

 private:
  static inline GameSingleton* only_ = nullptr;
};
