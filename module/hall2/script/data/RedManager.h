// The red dots at the lobby's buttons. The key names the feature: "btnMail". Data classes and
// message handlers switch them on and off. Some dots are only a reminder: they disappear when the
// player opens the feature, until the next start or the next day. See features.json.
#pragma once

#include <set>
#include <string>
#include <string_view>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class RedManager : public Object {
 public:
  RedManager();

  Signal<std::string_view> changed;  // the argument is the key

  void updateRedState(std::string_view key, bool on);
  bool getRedStateWithKey(std::string_view key) const { return keysWithDot_.contains(key); }

  void markSeen(std::string_view key);  // call it when the player opens the feature
  bool isUnseenToday(std::string_view key) const;

  // The feature's row in features.json: {open, figure, until, …}. Null if it has none.
  const Value& featureRow(std::string_view key) const { return features_[key]; }

 private:
  using Keys = std::set<std::string, std::less<>>;

  const Value features_;
  Keys keysWithDot_, keysSeenThisRun_;
};

RedManager& redManager();
