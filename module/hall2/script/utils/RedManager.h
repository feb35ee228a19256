// Which features of the lobby have something new behind their buttons, which then wear a red dot.
// By the button's key, "btnMail". The stores say so; some dots only ask to be looked at, once a run
// or once a day. features.json tells what holds for which.
#pragma once

#include <set>
#include <string>
#include <string_view>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class RedManager : public Object {
 public:
  RedManager();

  Signal<std::string_view> changed;  // with the key

  void updateRedState(std::string_view key, bool on);
  bool getRedStateWithKey(std::string_view key) const { return lit_.contains(key); }

  void markSeen(std::string_view key);  // the player has looked behind the button
  bool isNewToday(std::string_view key) const;

  // What is known of a feature's button: {open, figure, until, …}; null for a key without a row.
  const Value& feature(std::string_view key) const { return features_[key]; }

 private:
  using Keys = std::set<std::string, std::less<>>;

  const Value features_;
  Keys lit_, seen_;
};

RedManager& redManager();
