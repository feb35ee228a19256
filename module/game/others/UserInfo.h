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
  enum Kind { MONEY = 1, WARE, GROW, USERDATA, EVENT = 6 };
  struct ValueKey {
    Kind kind;
    int id;
    int account = 0;  // for money, which is in several accounts

    auto operator<=>(const ValueKey&) const = default;
  };

  int64_t userId = 0;  // 0 if nobody is logged in
  std::string nickName;
  int64_t onlineCount = 0, reconnectionId = 0;
  bool isLogin() const { return userId != 0; }
  void setUserData(const Value& record);  // sent by the server; missing fields don't change
  void reset();                           // before another player logs in

  // Null if the value is unknown. The first such call also requests it with `requestValue`.
  Value getUserInfo(const ValueKey& key);
  std::function<void(const ValueKey& key)> requestValue = [](const ValueKey&) {};
  // Call it when the value has arrived.
  void onUserInfoChange(const ValueKey& key, const Value& value, int wareType = 0);

  int64_t getGrowCount(int id) const;
  // Sets the value; it isn't added to the previous one.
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

  std::map<ValueKey, Value> values_;
  std::set<ValueKey> requestedKeys_;
  std::vector<Ware> wares_;
  int64_t maxScore_ = 0;
};
