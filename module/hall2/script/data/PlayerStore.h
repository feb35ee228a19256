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

// The fields of the player record about his real name.
namespace RealName {

constexpr int Rejected = 1, InReview = 2, Verified = 3;  // realNameState
constexpr int Optional = 1, Required = 2;  // the form: realNameWindow, and identityTag in replies

}  // namespace RealName

class PlayerStore : public Object {
 public:
  PlayerStore() { resetData(); }

  // The argument is the grow id that has changed, or kPlayerRecord. Listeners read the new value
  // from the store; they must not add up changes themselves.
  Signal<int> changed;
  static constexpr int kPlayerRecord = 0;

  // --- The player record ---
  void applyLogin(const Value& reply);
  void setPlayer(const Value& fields);  // merges these fields into the record
  // Sets a field of a record inside the player record: setField("monthCardInfo", "dayStatus", 1).
  void setField(std::string_view recordName, std::string_view field, Value value);
  const Value& getPlayer() const { return player_; }
  int64_t getPlayerId() const { return player_["playerId"].toInt(); }
  bool getTodayFirstShowState() const;  // true for a new player's first login of the day
  bool needsIdentity() const;           // false while it is in review, and after it was verified

  // --- The grow table ---
  int64_t count(int growId) const;  // count(Grow::GOLD)
  bool hasGrow(int growId) const { return pursesByGrowId_.contains(growId); }
  void setGrow(int growId, int64_t value);
  // Adds a change, such as a win, that the current message reports. If a total from the server has
  // already included the change, it isn't added again: see Purse.h. For timed items the change is
  // the number of seconds by which they last longer.
  void addGrow(int growId, int64_t change);
  void addItems(const Value& items);  // addGrow for a list of {growId, value}
  // Sets totals from the server, {growId, value} each. Listeners are notified after all totals are
  // set. `includesWins` means that the totals include all wins up to now; if it is false, wins that
  // are reported later are added in full.
  void setGrows(const Value& items, bool includesWins = true);
  void setGold(int64_t total);  // the same for gold only
  void setGrows(const Value& ids, const Value& values) { setGrows(itemsOf(ids, values)); }

  // --- Displayed counts ---
  // A win counts at once, but is held back from the display until its animation reveals it. Each
  // grow id has a purse for that: see Purse.h.
  int64_t displayedCount(int growId) const;
  [[nodiscard]] HeldBackWin holdBack(int growId, int64_t amount);
  Purse& purse(int growId, int64_t initialCount = 0);  // the count is for a new purse

  // --- VIP ---
  // The last level that the player was notified of, or had at the login.
  int64_t announcedVipLevel = 0;
  struct VipProgress {
    int level;
    int64_t missingCredits;   // VIP credits missing for the next level
    double percent;           // of the credits that the next level needs
    std::string creditsText;  // "350/1000"
  };
  // With all digits, the text isn't shortened to "1.2万".
  VipProgress getMemberInfo(bool withAllDigits = false) const;
  bool hasClaimableVipAward() const;  // true if the gift of a level can be claimed
  bool isVipAwardClaimed(int level) const;
  void markVipAwardClaimed(int level);

  void resetData();

 private:
  void announceChange(int growId);
  void updateRedDots() const;

  Value player_;
  std::unordered_map<int, Purse> pursesByGrowId_;
};
