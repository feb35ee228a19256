// The saved accounts of a game with a separate login, by the kind of login, the latest first. They
// are encrypted like those of the lobby.
#pragma once

#include <string>

#include "engine/core/Value.h"

class GameLoginData {
 public:
  GameLoginData();

  enum Position { First, Last, Only };  // `Only` removes the other accounts of this kind
  void addRecord(const std::string& loginKind, const std::string& name, const std::string& password,
                 Position position = First);  // after a login
  void removeRecord(const std::string& loginKind, const std::string& name);
  void replacePassword(const std::string& loginKind, const std::string& name,
                       const std::string& password);

  // Whether to save passwords, too. By default they are saved.
  static void savePwdFlag(bool savePasswords);
  static bool getPwdFlag();

  const Value& getLoginData(const std::string& loginKind) const { return accountLists_[loginKind]; }
  // {name_, pw_} of the account that was used last. Null if there is none.
  const Value& getLastRecord() const {
    return accountLists_[accountLists_["lastType_"].toText()][0];
  }

 private:
  void save() const;

  // A list of accounts for each kind of login, and "lastType_".
  Value accountLists_ = Value::record();
};
