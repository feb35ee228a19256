// What the separate servers of a game count for the player: money, wares, grow values, data and
// events, each by its id. An unknown value is requested once. The lobby and the fishing game don't
// use this, but PlayerStore.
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
    int account = 0;  // for money, which is in several accounts

    auto operator<=>(const Key&) const = default;
  };

  int64_t userId = 0;  // 0 if nobody is logged in
  std::string nickName;
  int64_t online = 0, reconnectionId = 0;
  bool isLogin() const { return userId != 0; }
  void setUserData(const Value& record);  // sent by the server; missing fields don't change
  void reset();                           // before another player logs in

  // Null if the value is unknown. The first such call also requests it with `request`.
  Value getUserInfo(const Key& key);
  std::function<void(const Key& key)> request = [](const Key&) {};
  void onUserInfoChange(const Key& key, const Value& value, int wareType = 0);  // it has arrived

  int64_t getGrowCount(int id) const;
  void addGrow(int id, int64_t value) { onUserInfoChange({GROW, id}, value); }

  // --- Wares. The same id can exist in several types ---
  void addWare(int id, int type, int64_t count);  // sets the count; 0 removes the ware
  void delWare(int id, int type);
  int64_t getWareCount(int id) const;  // of the first type with this id

  void setMaxScore(int64_t score) { maxScore_ = std::max(maxScore_, score); }
  int64_t getMaxScore() const { return maxScore_; }

 private:
  struct Ware {
    int id, type;
    int64_t count;
  };

  std::map<Key, Value> values_;
  std::set<Key> requestedKeys_;
  std::vector<Ware> wares_;
  int64_t maxScore_ = 0;
};
