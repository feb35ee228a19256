// Rewards for payments: for single ones of certain amounts, and for the total.
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

// The name stands for 充值返利, rebates for payments.
class CZFL : public ActivityPage {
 public:
  CZFL() : ActivityPage({"hall2/res/Activity/new/CZFL/CZFL.csb", "active_combine_recharge_info"}) {}

 private:
  // These numbers are sent as "awardType" and are one higher than the tab index. A new kind or
  // another order would break both uses.
  enum RewardKind { SinglePayments = 1, Total };

  // The parameter is unused because tiersOf() reads the stored info itself.
  void show(const Value&) override {
    // Both kinds are checked whichever tab is open, so that the dot also points to the other tab.
    const bool hasSinglePaymentsReward = hasClaimableReward(tiersOf(SinglePayments)),
               hasTotalReward = hasClaimableReward(tiersOf(Total));
    showPeriod("Text_time");
    click("Button_rules", SoundCue::Open, [] { showActivityRules("combineRecharge"); });
    setRedDot(part("Button_combined"), hasSinglePaymentsReward);
    setRedDot(part("Button_total"), hasTotalReward);
    setEntryRedDot(hasSinglePaymentsReward || hasTotalReward);
    setTabs(
        {"Button_combined", "Button_total"},
        [this](size_t tab) {
          // Tab 0 becomes SinglePayments (1) and tab 1 becomes Total (2). The last argument of
          // setTabs() reverses this, so the open tab is kept when show() runs again.
          rewardKind_ = RewardKind(tab + 1);
          fillList("ListView_tiers", "Panel_tier", tiersOf(rewardKind_),
                   [this](const Row& row, const Value& tier) { fillTier(row, tier); });
          part<ListView>("ListView_tiers").jumpToPercent(0);
        },
        size_t(rewardKind_ - 1));
  }

  // Looks for a payment of exactly this amount. A larger payment doesn't count for a smaller
  // price.
  bool hasPaid(const Value& price) const {
    return currentInfo()["alreadyBuyPrices"].contains(price);
  }

  // With their states; claimed ones come last.
  Value tiersOf(RewardKind rewardKind) const {
    // Works on copies, so the added states and the new order don't change the stored info.
    std::vector<Value> tiers;
    for (const Value& tier :
         currentInfo()[rewardKind == SinglePayments ? "combineRechargeInfo"
                                                    : "combineRechargeTotalInfo"]) {
      // A tier for the total compares the sum of payments. One for single payments needs each of
      // its prices to have been paid, so with prices 6 and 30 a payment of 30 alone is not enough.
      // An empty price list would count as reached.
      const bool isReached =
          rewardKind == Total
              ? currentInfo()["curTotalCharge"].toInt() >= tier["totalProgress"].toInt()
              : std::ranges::all_of(tier["priceCombine"],
                                    [this](const Value& price) { return hasPaid(price); });
      tiers.push_back(withState(tier, isReached));
    }
    // Sorts by the pair of claimed flag and id, where false comes before true. If tier 1 is
    // claimed and tiers 2 and 3 are not, the order is 2, 3, 1.
    std::ranges::stable_sort(tiers, {}, [](const Value& tier) {
      return std::pair(tier["alreadyGetAward"].toBool(), tier["id"].toInt());
    });
    return tiers;
  }

  void fillTier(const Row& row, const Value& tier) {
    const Value& prices = tier["priceCombine"];
    const int64_t paidTotal = currentInfo()["curTotalCharge"].toInt(),
                  goal = tier["totalProgress"].toInt();
    std::string goalText = rewardKind_ == Total ? "完成累计" + fullCountText(goal) : "完成单笔";
    // Joins the prices into one sentence: 6 and 30 give "完成单笔6元和单笔30元充值". The last "元" is added
    // below, for the total too.
    for (size_t i = 0; i < prices.size(); ++i)
      goalText += (i ? "元和单笔" : "") + prices[i].toText();
    row.setText("Text_words", goalText + "元充值", 400);
    row.setShown("Panel_bar", rewardKind_ == Total);
    // The paid sum is capped at the goal, so 120 paid for a goal of 100 reads "100/100元".
    row.setText("Text_progress",
                fullCountText(std::min(paidTotal, goal)) + "/" + fullCountText(goal) + "元");
    row.part<LoadingBar>("LoadingBar").setPercent(percentOf(paidTotal, goal));
    row.fillPanel(
        "Panel_coins", "Panel_coin", prices,
        [this](const Row& coin, const Value& price) {
          coin.setText("Text_price", price.toText() + "元");
          // Coins not yet paid for are grey, which shows what is missing from the combination.
          coin.node.setGrey(!hasPaid(price));
        },
        8);
    row.fillPanel("Panel_items", "Panel_item", itemsOf(tier), showItem, 6);
    setClaimButton(row.part<Button>("Button_get"), AwardState(tier["state"].toInt()),
                   [this, id = tier["id"]] {
                     // The kind is read at the click, while the id was fixed when the row was
                     // filled. They fit together because the tab handler sets the kind and refills
                     // the list in one go.
                     claimReward("active_combine_recharge_get_award",
                                 {{"awardType", int(rewardKind_)}, {"id", id}});
                   },
                   {.notReached = "领取"});
  }

  RewardKind rewardKind_ = SinglePayments;
};

}  // namespace

REGISTER_ACTIVITY(57, CZFL, "组合返利");
