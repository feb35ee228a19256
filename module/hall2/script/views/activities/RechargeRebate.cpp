// Rewards for the total of all payments during the activity.
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

// The payment total of the record and the award records of the server decide the state of a tier
// together: show() reads the total once, stateOf() combines both, and claimTier() sends the claim.
struct RechargeRebate : ActivityPage {
  RechargeRebate()
      : ActivityPage({"hall2/res/Activity/RechargeRebate.csb", "active_condition_seach_main"}) {}

  void show(const Value& info) override {
    showBanner("img_title");
    showPeriod("Text_time", PeriodFormat::MonthDay, "");
    const int64_t paidTotal = info["conditionData"]["count"].toInt();
    bool isAnyClaimable = false;
    fillList("Value_list", "item", info["activeConditionInfos"],
             [&, this](const Row& row, const Value& tier) {
               const int64_t goal = tier["charge"].toInt();
               const AwardState state = stateOf(tier, paidTotal);
               // A reached tier shows its goal twice: with a goal of 100 and 250 paid the text is
               // 100/100, while 30 paid gives 30/100.
               const bool isReached = state != AwardState::NotReached;
               // Collected while the rows are filled, so setEntryRedDot() has to come after
               // fillList().
               isAnyClaimable = isAnyClaimable || state == AwardState::Claimable;
               Value stateRecord{{"state", int(state)}};
               const Value items = parseAwardItems(tier["award"].toText());
               // The lambda holds its own `tier`, because the tap comes after this callback has
               // returned.
               fillClaimRow(row,
                            "充值 " + fullCountText(isReached ? goal : paidTotal) + "/" +
                                fullCountText(goal),
                            stateRecord, [this, tier] { claimTier(tier); });
               row.fillPanel("Panel_items", "Panel_item", items, showItem, 6);
             });
    setEntryRedDot(isAnyClaimable);
  }

  // Tiers without a record on the server aren't reached.
  AwardState stateOf(const Value& tier, int64_t paidTotal) const {
    // Two things must agree: a record whose `order` is the id of the tier, and a sufficient total.
    // Status 1 can be claimed, and another status counts as claimed.
    for (const Value& record : currentInfo()["conditionData"]["awards"])
      if (record["order"] == tier["id"] && paidTotal >= tier["charge"].toInt())
        return record["status"] == 1 ? AwardState::Claimable : AwardState::Claimed;
    return AwardState::NotReached;
  }

  // The reply doesn't contain the reward, so it is taken from the tier.
  void claimTier(const Value& tier) {
    // `order` carries the id of the tier, the same pairing that stateOf() uses.
    askServer(
        *this, "active_condition_get", {{"id", currentInfo()["id"]}, {"order", tier["id"]}},
        [this](const Value&) { reload(); }, {},
        [tier](const Value&) { addAndShowItems(parseAwardItems(tier["award"].toText())); });
  }
};

}  // namespace

REGISTER_ACTIVITY(1, RechargeRebate, "充值返利");
