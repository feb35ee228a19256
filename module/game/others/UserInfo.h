// What a game's own servers count for its player: money, wares, grow values, data and events, each
// by its number. What is not known yet is asked for once. The lobby and the fishing game have the
// player's record instead.
#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/core/Value.h"

class UserInfo {
 public:
  enum Kind { MONEY = 1, WARE, GROW, USERDATA, HISEVENT = 6 };
  struct Key {
    Kind kind;
    int id;
    int account = 0;  // money lies in several

    auto operator<=>(const Key&) const = default;
  };

  int64_t userId = 0;  // 0 is nobody
  std::string nickName;
  int64_t online = 0, reconnectionId = 0;
  bool isLogin() const { return userId != 0; }
  void setUserData(const Value& record);  // a player's; what it leaves out stays
  void reset();                           // somebody else comes

  // Null while the server has not told it; then "request" asks.
  Value getUserInfo(const Key& key);
  std::function<void(const Key& key)> request = [](const Key&) {};
  void onUserInfoChange(const Key& key, const Value& value, int wareType = 0);  // it has

  int64_t getGrowCount(int id) const;
  void addGrow(int id, int64_t value) { onUserInfoChange({GROW, id}, value); }

  // --- Wares. One number may come in several types ---
  void addWare(int id, int type, int64_t count);  // none: it is used up
  void delWare(int id, int type);
  int64_t getWareCount(int id) const;  // of the first type

  void setMaxScore(int64_t score) { maxScore_ = std::max(maxScore_, score); }
  int64_t getMaxScore() const { return maxScore_; }

 private:
  struct Ware {
    int id, type;
    int64_t count;
  };

  std::map<Key, Value> values_;
  std::set<Key> asked_;
  std::vector<Ware> wares_;
  int64_t maxScore_ = 0;
};
