// Which buttons wear a red dot: behind them waits something new. By the button's key, "btnMail". The
// stores say so; whoever shows the button redraws it.
#pragma once

#include <set>
#include <string>
#include <string_view>

#include "engine/core/Signal.h"

class RedManager : public Object {
 public:
  Signal<std::string_view> changed;  // with the key

  void updateRedState(std::string_view key, bool on) {
    const bool was = getRedStateWithKey(key);
    if (was == on) return;
    if (on)
      lit_.emplace(key);
    else
      lit_.erase(lit_.find(key));
    changed(key);
  }
  bool getRedStateWithKey(std::string_view key) const { return lit_.contains(key); }

 private:
  std::set<std::string, std::less<>> lit_;
};

RedManager& redManager();
