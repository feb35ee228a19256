// Which features of the lobby are on, by the key of the button that leads to them: "btnMall". The
// server decides for each player; the program can switch off and on again what the server allows.
// All keys stand in hall2/res/json/switches.json:
// - server: in the order of the server's list; "" has no button
// - neverSent: buttons that no server switches
// - program: events that begin and end while the player is there; the program alone decides
// - dotted: whose red dot comes with the server's value
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class SwitchData : public Object {
 public:
  SwitchData();

  Signal<std::string_view> changed;  // with the key

  void setFuncs(const Value& functions);  // of the login reply

  bool isOn(std::string_view key) const;
  void updateStateByKey(std::string_view key, bool on);

  // The server's own value: 0 is off, and with 2 something waits behind the button.
  int getFuncsValue(std::string_view key) const { return state(key).server; }
  void changeFuncsValue(std::string_view key, int value);  // what is off stays off

 private:
  struct State {
    int server = 2;
    bool on = true;
    bool operator==(const State&) const = default;
  };
  static bool isReached(std::string_view key);
  const State& state(std::string_view key) const;
  void setState(std::string_view key, State now);

  const Value keys_;
  std::map<std::string, State, std::less<>> states_;
};
