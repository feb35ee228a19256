// The accounts that a game's own login remembers, by the kind of login, the latest first. They are
// kept enciphered with the key of the settings; without one no passwords are kept.
#pragma once

#include <string>

#include "engine/core/Value.h"

class GameLoginData {
 public:
  GameLoginData();

  void addRecord(const std::string& kind, const std::string& name, const std::string& password);
  void removeRecord(const std::string& kind, const std::string& name);

  const Value& getLoginData(const std::string& kind) const { return store_[kind]; }
  // {name_, pw_} of whoever was in last, null for nobody.
  const Value& getLastRecord() const { return store_[store_["lastType_"].toText()][0]; }

 private:
  void save() const;

  Value store_ = Value::record();
};
