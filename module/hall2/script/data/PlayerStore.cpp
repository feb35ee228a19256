#include "module/hall2/script/data/PlayerStore.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/managers/Identity.h"
#include "module/hall2/script/utils/RedManager.h"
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

void PlayerStore::login(const Value& reply) {
  if (reply["playerInfo"]) player_.merge(defaultFields());
  player_.set("bindMobile", reply["bindMobile"].toBool());
  player_.set("firstLogin", reply["firstLogin"].toInt());
  const bool isFirstLogin = grows_.empty();
  setPlayer(reply["playerInfo"]);
  if (isFirstLogin)  // these totals contain no win that a later message reports: add() ignores them
    for (auto& [id, purse] : grows_) purse.excludeFromAdd();
  announcedVipLevel = grow(Grow::VIP);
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
  for (const char* field : {"gold", "growId", "growValue"}) player_.erase(field);
  setGrows(items);
  announce(0);
}

void PlayerStore::setField(std::string_view record, std::string_view field, Value value) {
  player_.at(record).set(field, std::move(value));
  announce(0);
}

bool PlayerStore::getTodayFirstShowState() const {
  return player_["todayFirstLogin"].toBool() && player_["noviceActivePeriod"].toBool();
}

int64_t PlayerStore::grow(int id) const {
  const auto found = grows_.find(id);
  return found == grows_.end() ? 0 : found->second.amount();
}

int64_t PlayerStore::displayedCount(int id) const {
  const auto found = grows_.find(id);
  return found == grows_.end() ? 0 : found->second.shown();
}

Purse& PlayerStore::purse(int id, int64_t initialCount) {
  return grows_.try_emplace(id, initialCount, [this, id] { changed(id); }).first->second;
}

Hold PlayerStore::hold(int id, int64_t amount) { return purse(id).hold(amount); }

void PlayerStore::announce(int id) {
  if (id == Grow::VIP || id == 0) updateRedDots();
  changed(id);
}

void PlayerStore::setGrow(int id, int64_t value) {
  if (hasGrow(id) && grow(id) == value) return;
  purse(id).set(value);
  announce(id);
}

void PlayerStore::addGrow(int id, int64_t change) {
  if (data().csv.checkItemIsTimeProp(id)) {
    const int64_t expiresAt = grow(id);
    if (expiresAt == ShopData::Permanent) return;
    change += std::max<int64_t>(0, VQTimeUtil::getCurrentSecondInt() - expiresAt);
  }
  if (purse(id).add(change, pbManager().requestTime())) announce(id);
}

// Skips permanent items, since they have no count. The server sends their new state separately.
void PlayerStore::addItems(const Value& items) {
  for (const Value& item : items)
    if (!isRealGoods(item["growId"].toInt()) && item["value"].toInt() > 0)
      addGrow(int(item["growId"].toInt()), item["value"].toInt());
}

void PlayerStore::setGold(int64_t total) {
  setGrows(Value::list({{{"growId", Grow::GOLD}, {"value", total}}}));
}

void PlayerStore::setGrows(const Value& items, bool includesWins) {
  std::vector<int> changedIds;
  for (const Value& item : items) {
    const int id = int(item["growId"].toInt());
    const int64_t total = item["value"].toInt();
    if (!hasGrow(id) || grow(id) != total) changedIds.push_back(id);
    if (!includesWins) grows_.erase(id);  // a new purse adds later wins in full
    includesWins ? purse(id).setTotal(total) : void(purse(id, total));
  }
  for (const int id : changedIds) announce(id);
}

// The red dot for verifying the identity, if the server requires that, or otherwise for binding a
// phone.
void PlayerStore::updateRedDots() const {
  const Value& identityState = player_["realNameState"];
  const bool canBind = data().channelData.isphoneBind() && !player_["bindMobile"].toBool();
  const bool mustVerify =
      identityState != RealName::InReview && identityState != RealName::Verified;
  redManager().updateRedState(
      "btnPhoneBind", player_["realNameWindow"] == RealName::Required ? mustVerify : canBind);
  redManager().updateRedState("btnVipRight", hasVipAward());
}

PlayerStore::Member PlayerStore::getMemberInfo(bool withAllDigits) const {
  const int level = int(std::min(grow(Grow::VIP), kMaxVipLevel));
  if (level == kMaxVipLevel) return {level, 0, 100, "最高等级特权"};
  const int64_t credits = grow(Grow::VIP_CREDITS);
  const int64_t goal = data().csv.getMember(level + 1)["levelUp"].toInt();
  const auto text = [withAllDigits](int64_t count) {
    return withAllDigits ? std::to_string(count) : amountText(count);
  };
  return {level, goal - credits, goal ? 100. * double(credits) / double(goal) : 0,
          text(credits) + "/" + text(goal)};
}

bool PlayerStore::hasVipAward() const {
  const std::string claimedLevels = player_["vipInfo"]["vipAward"].toText();
  return int64_t(claimedLevels.empty() ? 0 : split(claimedLevels, ",").size()) < grow(Grow::VIP);
}

bool PlayerStore::isVipAwardClaimed(int level) const {
  const auto claimedLevels = split(player_["vipInfo"]["vipAward"].toText(), ",");
  return std::ranges::find(claimedLevels, std::to_string(level)) != claimedLevels.end();
}

void PlayerStore::claimVipAward(int level) {
  const std::string claimedLevels = player_["vipInfo"]["vipAward"].toText();
  setField("vipInfo", "vipAward",
           (claimedLevels.empty() ? "" : claimedLevels + ",") + std::to_string(level));
}

void PlayerStore::resetData() {
  player_ = defaultFields();
  grows_.clear();
}
