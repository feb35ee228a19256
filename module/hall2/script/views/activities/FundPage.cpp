// Funds. A player buys one once, and gets a reward for each level that he reaches, also for those
// that he had reached before.
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

// A cannon level above 0 takes precedence, and the player level is used otherwise. A cannonLevel
// of 100 gives "达到100炮倍", while a cannonLevel of 0 with a needPlayerLevel of 20 gives "达到20级".
std::string conditionText(const Value& reward) {
  if (reward["cannonLevel"].toInt() > 0) return "达到" + reward["cannonLevel"].toText() + "炮倍";
  return "达到" + reward["needPlayerLevel"].toText() + "级";
}

// Subclasses implement show() and pass showFund the fund with the rewards that belong to it.
// Claiming is the same for all of them and needs only the names given to the constructor.
class FundPage : public ActivityPage {
 protected:
  FundPage(const char* layout, const char* request, const char* rewardsField, const char* fundName)
      : ActivityPage({layout, request}),
        request_(request),
        rewardsField_(rewardsField),
        fundName_(fundName) {}

  // Looks into the current record at each call. The result is a reference into that record, so
  // don't keep it for later handlers.
  const Value& rewards() const { return currentInfo()[rewardsField_]; }

  // A fund is {shopId, price, alreadyBuyState}.
  void showFund(const Value& fund, const Value& fundRewards) {
    const bool isBought = fund["alreadyBuyState"].toBool();
    setBuyButton(part<Button>("Button_buy"), int(fund["shopId"].toInt()), fund["price"].toInt(),
                 isBought, {"元购买"});
    // Sorting makes the row order differ from the record, so a claim goes by the reward's id and
    // never by the row's position. The claim handler holds its own copies of reward and isBought,
    // because it runs after the list has been filled.
    fillList("ListView_items", "growItems", sortedByState(fundRewards),
             [=, this](const Row& row, const Value& reward) {
               fillClaimRow(row, conditionText(reward), withItemLimit(reward, 3),
                            [=, this] { claimFundReward(reward["id"], isBought); });
             });
  }

 private:
  // Rewards are listed even before the fund is bought. Claiming one then shows a tip, and no
  // request is sent.
  void claimFundReward(const Value& rewardId, bool isBought) {
    if (!isBought) return newTip("需要购买" + fundName_ + "礼包才能领取哦!");
    claimReward(
        request_ + "_award",
        {{"activityType", entry()["type"]}, {"activityId", entry()["id"]}, {"id", rewardId}},
        [this, rewardId](Value& info, const Value&) {
          // The change is made in the record's whole list. The list given to showFund may be a
          // filtered one that was built just for display.
          markRewardClaimed(info.at(rewardsField_), rewardId);
        });
  }

  // request_ and fundName_ are strings because other text is joined to them. rewardsField_ is only
  // a pointer, so it must be given text that outlives the page, such as a literal.
  const std::string request_;
  const char* rewardsField_;
  const std::string fundName_;
};

// Five funds. Each reward has the shop id of its fund.
class CZJJ : public FundPage {
 public:
  CZJJ()
      : FundPage("hall2/res/NewerAct/CZJJ/CZJJ.csb", "active_happy_growth_fund", "fundInfos",
                 "成长") {}

 private:
  void show(const Value& info) override {
    const Value& funds = info["fundTypes"];
    std::vector<std::string> buttons;
    bool isAnyClaimable = false;
    // Runs over all five buttons, not over the funds, so that surplus buttons get hidden: with
    // three funds, these are Button_fund4 and Button_fund5.
    for (size_t i = 0; i < 5; ++i) {
      const std::string buttonName = "Button_fund" + std::to_string(i + 1);
      const bool isClaimable =
          funds[i]["alreadyBuyState"].toBool() && hasClaimableReward(rewardsOf(funds[i]));
      setShown(buttonName, i < funds.size());
      setRedDot(part(buttonName), isClaimable);
      isAnyClaimable = isAnyClaimable || isClaimable;
      buttons.push_back(buttonName);
    }
    setShown("Button_buy", !funds.empty());
    // Must come before setTabs, whose handler picks a fund by its index.
    if (funds.empty()) return;
    setEntryRedDot(isAnyClaimable);
    setTabs(
        buttons,
        [this](size_t tab) {
          // std::exchange stores the new tab and returns the old one. Going from tab 0 to 2 gives
          // true, and the list jumps to its top. Showing tab 2 again, as after a claim, gives
          // false, and the list isn't moved.
          const bool isNewTab = std::exchange(tab_, tab) != tab;
          // The fund is read from the current record, since the handler can run long after this
          // show() and its info.
          const Value& fund = currentInfo()["fundTypes"][tab];
          showFund(fund, rewardsOf(fund));
          if (isNewTab) part<ListView>("ListView_items").jumpToPercent(0);
        },
        tab_);
  }

  Value rewardsOf(const Value& fund) const {
    Value fundRewards = Value::list();
    for (const Value& reward : rewards())
      if (reward["shopId"] == fund["shopId"]) fundRewards.push(reward);
    return fundRewards;
  }

  // Counts from 0, though the button names count from 1. It is handed back to setTabs, so that
  // showing the page again keeps the selected fund.
  size_t tab_ = 0;
};

// One fund. All rewards belong to it, whatever shop id they have.
class DDJJ : public FundPage {
 public:
  DDJJ()
      : FundPage("hall2/res/NewerAct/DDJJ/DDJJ.csb", "active_happy_growth_fund", "fundInfos",
                 "成长") {}

 private:
  void show(const Value& info) override {
    const Value& fund = info["fundTypes"][0];
    setShown("Button_buy", fund && !rewards().empty());
    if (!fund || rewards().empty()) return;
    showFund(fund, rewards());
    // Rewards of a fund that isn't bought don't count, because claimFundReward would refuse them.
    setEntryRedDot(fund["alreadyBuyState"].toBool() && hasClaimableReward(rewards()));
  }
};

class DJJJ : public FundPage {
 public:
  DJJJ()
      : FundPage("hall2/res/NewerAct/DJJJ/DJJJ.csb", "active_level_fund", "fundTaskInfos", "等级") {
  }

 private:
  void show(const Value& info) override {
    // The record itself has the fund's shopId, price and alreadyBuyState, so it is passed as the
    // fund.
    showFund(info, rewards());
    setEntryRedDot(info["alreadyBuyState"].toBool() && hasClaimableReward(rewards()));
  }
};

}  // namespace

REGISTER_ACTIVITY(201, CZJJ, "成长基金");
REGISTER_ACTIVITY(202, DJJJ, "等级基金");
REGISTER_ACTIVITY(214, DDJJ, "巅峰基金");
