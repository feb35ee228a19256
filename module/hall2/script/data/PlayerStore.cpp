/*
 * Keeps the player record and the grow table in step with the server's messages. setPlayer()
 * merges fields into the record, moves the counted ones out of it and hands them to setGrows(),
 * which stores totals in one purse per grow id. Single changes arrive through addGrow(), where the
 * purse decides whether a total already contains them. Most changes are reported by
 * announceChange(), which refreshes the red dots before the listeners run. An empty grow table
 * marks a new login, so resetData() has to run between two players.
 */
#include "module/hall2/script/data/PlayerStore.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/RedManager.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/public/script/utils/Amounts.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/pb/PBManager.h"

namespace {

constexpr int64_t kMaxVipLevel = 12;

// Fields of the player record that each login sends again. If a reply omits one, its old value is
// no longer valid, and this one is used.
const Value& defaultFields() {
  static const Value fields{{"bindMobile", false},
                            {"channelHideChargeMappers", {}},
                            {"chargeBaseInfo", {}},
                            {"customGift", {}},
                            {"dailyTreasureIcon", 1},
                            {"firstLogin", 0},
                            {"gold", 0},
                            {"gunGiftbag", {}},
                            {"identiryTag", 1},
                            {"limitTimeBuyInfo", {}},
                            {"monthCardInfo", {}},
                            {"noviceActivePeriod", {}},
                            {"privilegeAuthPopupInfo", {}},
                            {"realNameAwardAlreadyGet", false},
                            {"realNameState", -1},
                            {"realNameWindow", -1},
                            {"replenishGoldInfo", {}},
                            {"sailingBaseInfo", {}},
                            {"smallGameVersion", "0.0"},
                            {"specialGifgBag", {}},
                            {"todayFirstLogin", {}},
                            {"versionPop", 0}};
  return fields;
}

}  // namespace

void PlayerStore::applyLogin(const Value& reply) {
  // The defaults go in before the reply's own fields, so that those win. As gold is among them, a
  // reply with player info but without gold sets the gold to 0.
  if (reply["playerInfo"]) player_.merge(defaultFields());
  player_.set("bindMobile", reply["bindMobile"].toBool());
  player_.set("firstLogin", reply["firstLogin"].toInt());
  // This has to be read before setPlayer(), which fills the grow table.
  const bool isNewLogin = pursesByGrowId_.empty();
  setPlayer(reply["playerInfo"]);
  if (isNewLogin)  // these totals contain no win that a later message reports: add() ignores them
    for (auto& [growId, purse] : pursesByGrowId_) purse.expectNoMessageForLastTotal();
  // The level at login counts as announced already, so that only a later rise is news.
  announcedVipLevel = count(Grow::VIP);
}

// Moves gold, VIP level and items from the record to the grow table.
void PlayerStore::setPlayer(const Value& fields) {
  player_.merge(fields);
  Value items = Value::list();
  if (player_.has("gold")) items.push({{"growId", Grow::GOLD}, {"value", player_["gold"]}});
  if (const Value level = player_["vipInfo"]["level"]; !level.isNull()) {
    items.push({{"growId", Grow::VIP}, {"value", level}});
    player_.at("vipInfo").erase("level");
  }
  for (const Value& item : itemsOf(player_)) items.push(item);
  // These must not stay in the record. If gold of 500 were left there and 200 were then spent, the
  // next setPlayer() with any other field would find the 500 and set the total back to it.
  for (const char* field : {"gold", "growId", "growValue"}) player_.erase(field);
  // The totals are set before the record is announced, so that listeners to the record already
  // read the new counts.
  setGrows(items);
  announceChange(kPlayerRecord);
}

void PlayerStore::setField(std::string_view recordName, std::string_view field, Value value) {
  player_.at(recordName).set(field, std::move(value));
  announceChange(kPlayerRecord);
}

bool PlayerStore::needsIdentity() const {
  const Value& state = player_["realNameState"];
  // Without a state from the server, the default of -1 applies, and the identity is still needed.
  return state != RealName::InReview && state != RealName::Verified;
}

bool PlayerStore::getTodayFirstShowState() const {
  return player_["todayFirstLogin"].toBool() && player_["noviceActivePeriod"].toBool();
}

int64_t PlayerStore::count(int growId) const {
  const auto found = pursesByGrowId_.find(growId);
  return found == pursesByGrowId_.end() ? 0 : found->second.amount();
}

int64_t PlayerStore::displayedCount(int growId) const {
  const auto found = pursesByGrowId_.find(growId);
  return found == pursesByGrowId_.end() ? 0 : found->second.shownAmount();
}

// The initial count is ignored if the purse exists. The reference survives the growth of the map,
// but not the erasing of the purse by resetData() or by setGrows() without wins. The purse's
// callback fires the signal directly and leaves the red dots alone.
Purse& PlayerStore::purse(int growId, int64_t initialCount) {
  return pursesByGrowId_.try_emplace(growId, initialCount, [this, growId] { changed(growId); })
      .first->second;
}

HeldBackWin PlayerStore::holdBack(int growId, int64_t amount) {
  return purse(growId).holdBack(amount);
}

void PlayerStore::announceChange(int growId) {
  // The dots depend on the VIP level and the record. They are updated first, so that listeners
  // find them current.
  if (growId == Grow::VIP || growId == kPlayerRecord) updateRedDots();
  changed(growId);
}

void PlayerStore::setGrow(int growId, int64_t value) {
  // An unknown id also counts as 0, so hasGrow() is needed to let a first value of 0 create the
  // purse and be announced.
  if (hasGrow(growId) && count(growId) == value) return;
  purse(growId).set(value);
  announceChange(growId);
}

void PlayerStore::addGrow(int growId, int64_t change) {
  const CsvData& csv = data().csv;
  // For these timed items the count is the second at which they expire, not a quantity.
  if (csv.checkItemIsTimeProp(growId) && !csv.checkItemIsTimeSkill(growId)) {
    const int64_t expiresAt = count(growId);
    if (expiresAt == ShopData::Permanent) return;
    // An item that has already expired is extended from now, not from its old end. If it expired
    // at 1000 and now is 1600, a change of 3600 becomes 4200, and the new end is 5200. An item
    // that is still valid gets just the change.
    change += std::max<int64_t>(0, VQTimeUtil::getCurrentSecondInt() - expiresAt);
  }
  if (purse(growId).add(change, pbManager().requestSentAt())) announceChange(growId);
}

// Skips permanent items, since they have no count. The server sends their new state separately.
// An item that is listed several times is added once, so that holdBack() can hold back all of it.
void PlayerStore::addItems(const Value& items) {
  Value countableItems = Value::list();
  // Values of 0 or less are dropped as well, so a list of items can't take anything away.
  for (const Value& item : items)
    if (!isPhysicalItem(item["growId"].toInt()) && item["value"].toInt() > 0)
      countableItems.push(item);
  for (const Value& item : mergeItems(countableItems))
    addGrow(int(item["growId"].toInt()), item["value"].toInt());
}

void PlayerStore::setGold(int64_t total) {
  setGrows(Value::list({{{"growId", Grow::GOLD}, {"value", total}}}));
}

void PlayerStore::setGrows(const Value& items, bool includesWins) {
  std::vector<int> changedGrowIds;
  for (const Value& item : items) {
    const int growId = int(item["growId"].toInt());
    const int64_t total = item["value"].toInt();
    // Compared before the purse is changed. The has-check makes a new id with a total of 0 count
    // as a change.
    if (!hasGrow(growId) || count(growId) != total) changedGrowIds.push_back(growId);
    if (includesWins) {
      // Runs even if the total is the same, as the purse must know which wins the server has
      // included.
      purse(growId).setServerTotal(total);
    } else {
      pursesByGrowId_.erase(growId);  // a new purse adds later wins in full
      purse(growId, total);
    }
  }
  for (const int growId : changedGrowIds) announceChange(growId);
}

// The red dot for verifying the identity, if the server requires that, or otherwise for binding a
// phone.
void PlayerStore::updateRedDots() const {
  const bool canBindPhone = data().channelData.isphoneBind() && !player_["bindMobile"].toBool();
  redManager().updateRedState("btnPhoneBind", player_["realNameWindow"] == RealName::Required
                                                  ? needsIdentity()
                                                  : canBindPhone);
  redManager().updateRedState("btnVipRight", hasClaimableVipAward());
}

PlayerStore::VipProgress PlayerStore::getMemberInfo(bool withAllDigits) const {
  const int level = int(std::min(count(Grow::VIP), kMaxVipLevel));
  // The top level returns early, because there is no next level whose credits could be looked up.
  if (level == kMaxVipLevel) return {level, 0, 100, "最高等级特权"};
  const int64_t credits = count(Grow::VIP_CREDITS);
  const int64_t neededCredits = data().csv.getMember(level + 1)["levelUp"].toInt();
  const auto countText = [withAllDigits](int64_t count) {
    return withAllDigits ? std::to_string(count) : amountText(count);
  };
  // With 350 of 1000 credits, 650 are missing and the percentage is 35. If the table gives 0
  // needed credits, the percentage is 0, which avoids a division by zero.
  return {level, neededCredits - credits,
          neededCredits ? 100. * double(credits) / double(neededCredits) : 0,
          countText(credits) + "/" + countText(neededCredits)};
}

bool PlayerStore::hasClaimableVipAward() const {
  const std::string claimedLevels = player_["vipInfo"]["vipAward"].toText();
  // Compares how many levels were claimed with the level reached: "1,2" at level 3 means that a
  // gift is left. An empty text is counted as 0 without splitting it.
  return int64_t(claimedLevels.empty() ? 0 : split(claimedLevels, ",").size()) < count(Grow::VIP);
}

bool PlayerStore::isVipAwardClaimed(int level) const {
  const auto claimedLevels = split(player_["vipInfo"]["vipAward"].toText(), ",");
  // Whole entries are compared, so level 1 isn't found in "10,12".
  return std::ranges::find(claimedLevels, std::to_string(level)) != claimedLevels.end();
}

// Appends the level, so "1,2" becomes "1,2,3". Call it once for a level: a repeated entry would
// count as another claimed level in hasClaimableVipAward().
void PlayerStore::markVipAwardClaimed(int level) {
  const std::string claimedLevels = player_["vipInfo"]["vipAward"].toText();
  setField("vipInfo", "vipAward",
           (claimedLevels.empty() ? "" : claimedLevels + ",") + std::to_string(level));
}

void PlayerStore::resetData() {
  player_ = defaultFields();
  pursesByGrowId_.clear();
}
