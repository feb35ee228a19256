// Funds. A player buys one once, and gets a reward for each level that he reaches, also for those
// that he had reached before.
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

std::string conditionOf(const Value& reward) {
  if (reward["cannonLevel"].toInt() > 0) return "达到" + reward["cannonLevel"].toText() + "炮倍";
  return "达到" + reward["needPlayerLevel"].toText() + "级";
}

class FundPage : public ActivityPage {
 protected:
  FundPage(const char* layout, const char* request, const char* rowsField, const char* giftName)
      : ActivityPage({layout, request}),
        request_(request),
        rowsField_(rowsField),
        giftName_(giftName) {}

  const Value& rows() const { return info()[rowsField_]; }

  // A fund is {shopId, price, alreadyBuyState}.
  void showFund(const Value& fund, const Value& rows) {
    const bool isBought = fund["alreadyBuyState"].toBool();
    setBuyButton(part<Button>("Button_buy"), int(fund["shopId"].toInt()), fund["price"].toInt(),
                 isBought, {"元购买"});
    fillList("ListView_items", "growItems", sortedByState(rows),
             [=, this](const Row& row, const Value& reward) {
               claimRow(row, conditionOf(reward), withFewItems(reward, 3),
                        [=, this] { claimFundReward(reward["id"], isBought); });
             });
  }

 private:
  void claimFundReward(const Value& id, bool isBought) {
    if (!isBought) return newTip("需要购买" + giftName_ + "礼包才能领取哦!");
    claimReward(
        request_ + "_award",
        {{"activityType", entry()["type"]}, {"activityId", entry()["id"]}, {"id", id}},
        [this, id](Value& info, const Value&) { markRewardClaimed(info.at(rowsField_), id); });
  }

  const std::string request_;
  const char* rowsField_;
  const std::string giftName_;
};

// Five funds. Each row has the shop id of its fund.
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
    for (size_t i = 0; i < 5; ++i) {
      const std::string button = "Button_fund" + std::to_string(i + 1);
      const bool isClaimable =
          funds[i]["alreadyBuyState"].toBool() && hasClaimableReward(rowsOf(funds[i]));
      setShown(button, i < funds.size());
      setRedDot(part(button), isClaimable);
      isAnyClaimable = isAnyClaimable || isClaimable;
      buttons.push_back(button);
    }
    setShown("Button_buy", !funds.empty());
    if (funds.empty()) return;
    setEntryRedDot(isAnyClaimable);
    setTabs(
        buttons,
        [this](size_t tab) {
          const bool isNewTab = std::exchange(tab_, tab) != tab;
          const Value& fund = this->info()["fundTypes"][tab];
          showFund(fund, rowsOf(fund));
          if (isNewTab) part<ListView>("ListView_items").jumpToPercent(0);
        },
        tab_);
  }

  Value rowsOf(const Value& fund) const {
    Value fundRows = Value::list();
    for (const Value& row : rows())
      if (row["shopId"] == fund["shopId"]) fundRows.push(row);
    return fundRows;
  }

  size_t tab_ = 0;
};

// One fund. All rows belong to it, whatever shop id they have.
class DDJJ : public FundPage {
 public:
  DDJJ()
      : FundPage("hall2/res/NewerAct/DDJJ/DDJJ.csb", "active_happy_growth_fund", "fundInfos",
                 "成长") {}

 private:
  void show(const Value& info) override {
    const Value& fund = info["fundTypes"][0];
    setShown("Button_buy", fund && !rows().empty());
    if (!fund || rows().empty()) return;
    showFund(fund, rows());
    setEntryRedDot(fund["alreadyBuyState"].toBool() && hasClaimableReward(rows()));
  }
};

class DJJJ : public FundPage {
 public:
  DJJJ()
      : FundPage("hall2/res/NewerAct/DJJJ/DJJJ.csb", "active_level_fund", "fundTaskInfos", "等级") {
  }

 private:
  void show(const Value& info) override {
    showFund(info, rows());
    setEntryRedDot(info["alreadyBuyState"].toBool() && hasClaimableReward(rows()));
  }
};

}  // namespace

REGISTER_ACTIVITY(201, CZJJ, "成长基金");
REGISTER_ACTIVITY(202, DJJJ, "等级基金");
REGISTER_ACTIVITY(214, DDJJ, "巅峰基金");
