// Feature switches: which features of the lobby are available. A feature's key is the name of its
// button, such as "btnMall".
//
// The server switches features for each player. The program can also switch off a feature that the
// server allows, and switch it on again. hall2/res/json/switches.json lists the keys:
// - server: the keys in the order of the server's list; "" is an entry without a button
// - neverSent: features that are always on, because the server has no switch for them
// - program: timed events; the program switches them when they begin and end, and replaces the
//   server's value
// - dotted: features for which the server's value also sets the red dot
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class SwitchData : public Object {
 public:
  SwitchData();

  Signal<std::string_view> changed;  // the argument is the key

  void setFuncs(const Value& serverValues);  // the server's list, from the login reply

  bool isOn(std::string_view key) const;
  void updateStateByKey(std::string_view key, bool on);

  // The server's value: 0 off, 1 on, 2 on with something new for the player.
  int getFuncsValue(std::string_view key) const { return state(key).serverValue; }
  void changeFuncsValue(std::string_view key, int value);  // ignored if the server's value is 0

 private:
  struct State {
    int serverValue = 2;
    bool isAllowedByProgram = true;
    bool operator==(const State&) const = default;
  };
  static bool isLevelReached(std::string_view key);
  const State& state(std::string_view key) const;
  void setState(std::string_view key, State newState);

  const Value keyLists_;
  std::map<std::string, State, std::less<>> states_;
};
