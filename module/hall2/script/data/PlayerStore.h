// The player's data: the player record and the grow table.
//
// The player record has the fields of the login reply, such as the player's id and current offers.
// The grow table has everything that the server counts for a player, by grow id: see
// module/game/res/grow-ids.tsv. Gold, diamonds, the avatar and the VIP level are only in the grow
// table.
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

  // The argument is the grow id that has changed, or 0 for the player record. Listeners read the
  // new value from the store; they must not add up changes themselves.
  Signal<int> changed;

  // --- The player record ---
  void login(const Value& reply);
  void setPlayer(const Value& fields);  // merges these fields into the record
  // Sets a field of a record inside the player record: setField("monthCardInfo", "dayStatus", 1).
  void setField(std::string_view record, std::string_view field, Value value);
  const Value& getPlayer() const { return player_; }
  int64_t getPlayerId() const { return player_["playerId"].toInt(); }
  bool getTodayFirstShowState() const;  // true for a new player's first login of the day

  // --- The grow table ---
  int64_t grow(int id) const;  // grow(Grow::GOLD)
  bool hasGrow(int id) const { return grows_.contains(id); }
  void setGrow(int id, int64_t value);
  // Adds a change, such as a win, that the current message reports. If a total from the server has
  // already included the change, it isn't added again: see Purse.h. For timed items the change is
  // the number of seconds by which they last longer.
  void addGrow(int id, int64_t change);
  void addItems(const Value& items);  // addGrow for a list of {growId, value}
  // Sets totals from the server, {growId, value} each. Listeners are notified after all totals are
  // set. `includesWins` means that the totals include all wins up to now; if it is false, wins that
  // are reported later are added in full.
  void setGrows(const Value& items, bool includesWins = true);
  void setGold(int64_t total);  // the same for gold only
  void setGrows(const Value& ids, const Value& values) { setGrows(itemsOf(ids, values)); }

  // --- Displayed counts ---
  // A win counts at once, but is held back from the display until its animation reveals it: see
  // Purse.h.
  int64_t displayedCount(int id) const;
  [[nodiscard]] Hold hold(int id, int64_t amount);
  Purse& purse(int id, int64_t initialCount = 0);              // the count is for a new purse
  void excludeFromAdd(int id) { purse(id).excludeFromAdd(); }  // see Purse.h

  // --- VIP ---
  // The last level that the player was notified of, or had at the login.
  int64_t announcedVipLevel = 0;
  struct Member {
    int level;
    int64_t missingCredits;  // VIP credits missing for the next level
    double percent;
    std::string text;  // "350/1000"
  };
  // With all digits, the text isn't shortened to "1.2万".
  Member getMemberInfo(bool withAllDigits = false) const;
  bool hasVipAward() const;  // true if the gift of a level can be claimed
  bool isVipAwardClaimed(int level) const;
  void claimVipAward(int level);

  void resetData();

 private:
  void announce(int id);
  void updateRedDots() const;

  Value player_;
  std::unordered_map<int, Purse> grows_;
};
