// The accounts that a game's own login remembers, by the kind of login, the latest first. They are
// kept enciphered, as the lobby's own are.
#pragma once

#include <string>

#include "engine/core/Value.h"

class GameLoginData {
 public:
  GameLoginData();

  enum Place { First, Last, Only };
  void addRecord(const std::string& kind, const std::string& name, const std::string& password,
                 Place place = First);  // whoever is in now
  void removeRecord(const std::string& kind, const std::string& name);
  void replacePassword(const std::string& kind, const std::string& name,
                       const std::string& password);

  // Passwords are remembered unless the player does not want it.
  static void savePwdFlag(bool remember);
  static bool getPwdFlag();

  const Value& getLoginData(const std::string& kind) const { return store_[kind]; }
  // {name_, pw_} of whoever was in last, null for nobody.
  const Value& getLastRecord() const { return store_[store_["lastType_"].toText()][0]; }

 private:
  void save() const;

  Value store_ = Value::record();
};
