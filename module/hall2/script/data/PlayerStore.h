// Who the player is and what the player owns: the record of the login reply and the grow table, the
// number of each thing by its id. Gold, diamonds, head and VIP level live in the grow table alone.
#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"
#include "module/public/script/utils/Items.h"
#include "module/public/script/utils/Purse.h"

class PlayerStore : public Object {
 public:
  PlayerStore() { resetData(); }

  // With the grow id that changed, or 0 for the record. Listeners redraw from the store; they never
  // add up.
  Signal<int> changed;

  // --- The record: what the login reply says of the player, and later news of it ---
  void login(const Value& reply);
  void setPlayer(const Value& fields);  // merged into what is known
  // Changes a record within it: setField("monthCardInfo", "dayStatus", 1).
  void setField(std::string_view record, std::string_view field, Value value);
  const Value& getPlayer() const { return player_; }
  int64_t getPlayerId() const { return player_["playerId"].toInt(); }
  bool getTodayFirstShowState() const;  // a newcomer's first login of the day

  // --- The grow table ---
  int64_t grow(int id) const;  // grow(Grow::GOLD)
  bool hasGrow(int id) const { return grows_.contains(id); }
  void setGrow(int id, int64_t value);
  // A change that the message tells of which is being handled, such as a win: see Purse.h. Of a
  // timed item it is seconds that it lasts longer.
  void addGrow(int id, int64_t change);
  void won(const Value& items);  // {growId, value} each, as a reply lists them
  // Totals that the server tells, {growId, value} each: the whole store holds them before anybody
  // hears of it. Whatever was won until now is in them, unless somebody knows better.
  void setGrows(const Value& items, bool holdsAll = true);
  void setGold(int64_t total);  // the same for his gold alone
  void setGrows(const Value& ids, const Value& values) { setGrows(itemsOf(ids, values)); }

  // --- What is on show: a win counts from the moment its show reveals it ---
  int64_t shown(int id) const;
  [[nodiscard]] Hold hold(int id, int64_t amount);
  Purse& purse(int id, int64_t first = 0);       // a new one begins with that count
  void explain(int id) { purse(id).explain(); }  // see Purse.h

  // --- VIP ---
  int64_t toldVip = 0;  // the level that he has been told of: at the login, or when he reached it
  struct Member {
    int level;
    int64_t needed;  // credits to the next level
    double percent;
    std::string text;  // "350/1000"
  };
  Member getMemberInfo(bool raw = false) const;  // raw: with all the digits
  bool hasVipAward() const;                      // the gift of a level was not taken yet
  bool isVipAwardTaken(int level) const;
  void takeVipAward(int level);

  void resetData();

 private:
  void announce(int id);
  void redPoints() const;

  Value player_;
  std::unordered_map<int, Purse> grows_;
};
