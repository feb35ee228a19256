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

  // The feature's row in public/res/features.json, or null. Its fields, all optional:
  //   open    the window that the button opens
  //   lit     true if it has a dot from the start
  //   until   how long a tap hides the dot: "run" until the next start, "day" until the next day,
  //           "tap" until there is something new
  //   dot     another picture for the dot, and its place
  //   quiet   true if the button has no sound
  //   figure  the button's animation: a skeleton and its animation
  //   topic   the number of its event, see EventTopic
  const Value& featureRow(std::string_view key) const { return features_[key]; }

 private:
  using Keys = std::set<std::string, std::less<>>;

  const Value features_;
  Keys keysWithDot_, keysSeenThisRun_;
};

RedManager& redManager();
