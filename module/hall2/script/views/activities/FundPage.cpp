// Funds. A player buys one once, and gets a reward for each level that he reaches, also for those
// that he had reached before.
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

std::string conditionOf(const Value& row) {
  if (row["cannonLevel"].toInt() > 0) return "达到" + row["cannonLevel"].toText() + "炮倍";
  return "达到" + row["needPlayerLevel"].toText() + "级";
}

class FundPage : public ActivityPage {
 protected:
  FundPage(const char* layout, const char* request, const char* rows, const char* gift)
      : ActivityPage({layout, request}), request_(request), rows_(rows), gift_(gift) {}

  const Value& rows() const { return info()[rows_]; }

  // A fund is {shopId, price, alreadyBuyState}.
  void showFund(const Value& fund, const Value& rows) {
    const bool isBought = fund["alreadyBuyState"].toBool();
    buyButton(part<Button>("Button_buy"), int(fund["shopId"].toInt()), fund["price"].toInt(),
              isBought, {"元购买"});
    fillList("ListView_items", "growItems", byState(rows),
             [=, this](const Row& row, const Value& reward) {
               claimRow(row, conditionOf(reward), withFewItems(reward, 3),
                        [=, this] { takeRow(reward["id"], isBought); });
             });
  }

 private:
  void takeRow(const Value& id, bool isBought) {
    if (!isBought) return newTip("需要购买" + gift_ + "礼包才能领取哦!");
    claimReward(request_ + "_award",
                {{"activityType", entry()["type"]}, {"activityId", entry()["id"]}, {"id", id}},
                [this, id](Value& info, const Value&) { markRewardClaimed(info.at(rows_), id); });
  }

  const std::string request_;
  const char* rows_;
  const std::string gift_;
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
    bool isAnyReady = false;
    for (size_t i = 0; i < 5; ++i) {
      const std::string button = "Button_fund" + std::to_string(i + 1);
      const bool isReady =
          funds[i]["alreadyBuyState"].toBool() && hasClaimableReward(rowsOf(funds[i]));
      setShown(button, i < funds.size());
      setRedDot(part(button), isReady);
      isAnyReady = isAnyReady || isReady;
      buttons.push_back(button);
    }
    setShown("Button_buy", !funds.empty());
    if (funds.empty()) return;
    setEntryRedDot(isAnyReady);
    tabs(
        buttons,
        [this](size_t tab) {
          const bool isOther = std::exchange(tab_, tab) != tab;
          const Value& fund = this->info()["fundTypes"][tab];
          showFund(fund, rowsOf(fund));
          if (isOther) part<ListView>("ListView_items").jumpToPercent(0);
        },
        tab_);
  }

  Value rowsOf(const Value& fund) const {
    Value found = Value::list();
    for (const Value& row : rows())
      if (row["shopId"] == fund["shopId"]) found.push(row);
    return found;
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
