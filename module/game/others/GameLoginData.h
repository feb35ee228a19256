// The saved accounts of a game with a separate login, by the kind of login, the latest first. They
// are encrypted like those of the lobby.
#pragma once

#include <string>

#include "engine/core/Value.h"

class GameLoginData {
 public:
  GameLoginData();

  enum Place { First, Last, Only };
  void addRecord(const std::string& kind, const std::string& name, const std::string& password,
                 Place position = First);  // after a login
  void removeRecord(const std::string& kind, const std::string& name);
  void replacePassword(const std::string& kind, const std::string& name,
                       const std::string& password);

  // Whether to save passwords, too. By default they are saved.
  static void savePwdFlag(bool remember);
  static bool getPwdFlag();

  const Value& getLoginData(const std::string& kind) const { return logins_[kind]; }
  // {name_, pw_} of the account that was used last. Null if there is none.
  const Value& getLastRecord() const { return logins_[logins_["lastType_"].toText()][0]; }

 private:
  void save() const;

  Value logins_ = Value::record();
};
