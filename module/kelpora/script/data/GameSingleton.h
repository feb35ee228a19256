// The base of classes with a single object, which exists while the fishing game is open. The game
// owns the object as a member. A function with the name of the class returns it:
//   struct Tables : GameSingleton<const Tables> { … };
//   inline const Tables& tables() { return Tables::instance(); }
#pragma once

#include "engine/core/Errors.h"

template <class Derived>
class GameSingleton {
 public:
  static Derived& instance() {
    if (instance_) return static_cast<Derived&>(*instance_);
    throw ProgramError("This object exists only while the fishing game is open.");
  }

 protected:
  GameSingleton() { instance_ = this; }
  GameSingleton(const GameSingleton&) = delete;
  ~GameSingleton() {  // the next game may exist already
    if (instance_ == this) instance_ = nullptr;
  }

 private:
  static inline GameSingleton* instance_ = nullptr;
};
