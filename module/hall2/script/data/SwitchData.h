// Which features of the lobby are on, by the key of the button that leads to them: "btnMall". The
// server decides for each player; the program can switch off and on again what the server allows.
#pragma once

#include <array>
#include <string_view>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class SwitchData : public Object {
 public:
  static constexpr size_t kCount = 54;  // that the server knows, by position

  Signal<std::string_view> changed;  // with the key

  void setFuncs(const Value& functions);  // of the login reply, in the server's order

  // "btnCustomer", "btnPhoneBind" and "btnSetting" are buttons that no server ever switches.
  enum class Switch { Off, On, NeverSent };
  Switch getVisiByKey(std::string_view key) const;
  bool isOn(std::string_view key) const { return getVisiByKey(key) == Switch::On; }
  void updateStateByKey(std::string_view key, bool on);

  // The server's own value: 0 is off, and with 2 something waits behind the button.
  int getFuncsValue(std::string_view key) const { return states_[place(key)].server; }
  void changeFuncsValue(std::string_view key, int value);  // what is off stays off

 private:
  struct State {
    int server = 2;
    bool on = true;
  };
  static size_t place(std::string_view key);

  std::array<State, kCount> states_;
};
