// A pack that can be bought up to three times. Each purchase also unlocks a reward.
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

// Also the highest index into kBarPercents, so the two must change together.
constexpr int kMaxPurchases = 3;

class GroupPurchase : public ActivityPage {
 protected:
  explicit GroupPurchase(const char* layout)
      : ActivityPage({layout, "active_group_purchase_info"}) {}

 private:
  void show(const Value& info) override {
    const Value &pack = info["shopInfo"], &claimedIds = info["alreadyReceiveIds"];
    // Clamped to 0 to 3 because showPack uses it as an array index. The clamp works on 64 bits,
    // before the value is narrowed to int.
    const int purchaseCount =
        int(std::clamp<int64_t>(pack["alreadyBuyCount"].toInt(), 0, kMaxPurchases));
    setText("personNum", "已有" + info["buyPeople"].toText("0") + "人购买");
    showExpiry("Text_tips", info["endTime"].toInt(), [](int64_t secondsLeft) {
      return "倒计时：" + timeText(secondsLeft, TimeStyle::ThreeUnits);
    });
    click("Button_ruls", SoundCue::Open, [] { showActivityRules("groupPurchase"); });
    if (pack) showPack(pack, purchaseCount);

    fillPanel("Panel_awards", "Panel_award", firstFew(info["totalAwardInfo"], 3),
              [&, this](const Row& row, const Value& award) {
                // A claimed reward stays claimed. Otherwise the comparison is cast to AwardState,
                // so false and true must match the values for not reached and claimable. After 2
                // purchases, rows 0 and 1 pass the comparison and row 2 doesn't.
                const bool isClaimed = claimedIds.contains(award["id"]);
                // Each purchase makes one more reward claimable.
                const AwardState state =
                    isClaimed ? AwardState::Claimed : AwardState(int(row.index) < purchaseCount);
                row.setText("Text_buy", award["buyTimes"].toText() + "次购买可领");
                showItem(row, itemsOf(award)[0]);
                setClaimButton(row.part<Button>("Button_Award"), state, [this, id = award["id"]] {
                  claimReward("active_group_purchase_receive_award", {{"receiveId", id}},
                              [](Value& info, const Value& reply) {
                                // The reply has the complete list of claimed ids, so it replaces
                                // the old one instead of being added to it.
                                info.set("alreadyReceiveIds", reply["alreadyReceiveIds"]);
                              });
                });
              });
    // Each purchase unlocks one reward, so fewer claims than purchases means that one is waiting:
    // with 2 purchases and 1 claim, the dot is shown.
    if (pack) setEntryRedDot(int(claimedIds.size()) < purchaseCount);
  }

  void showPack(const Value& pack, int purchaseCount) {
    // Indexed by the number of purchases. The steps are uneven, so they are listed and not
    // calculated: 2 purchases fill the bar to 50 percent.
    constexpr int kBarPercents[] = {0, 10, 50, 100};
    const Row row(part("Panel_pack"));
    showGoods(row, withItemLimit(pack, 4), {"元购买"});
    row.setText("Limit_sm",
                "每人限购" + std::to_string(purchaseCount) + "/" + pack["limitCount"].toText());
    row.setText("Text_oldP", "原价：" + yuanText(pack["originalPrice"].toInt()));
    part<LoadingBar>("LoadingBar").setPercent(float(kBarPercents[purchaseCount]));
  }
};

struct CZTG : GroupPurchase {
  CZTG() : GroupPurchase("hall2/res/Activity/new/CZTG/CZTG.csb") {}
};
struct NewerCZTG : GroupPurchase {
  NewerCZTG() : GroupPurchase("hall2/res/NewerAct/CZTG/CZTG.csb") {}
};

}  // namespace

REGISTER_ACTIVITY(33, CZTG, "超值团购");
REGISTER_ACTIVITY(206, NewerCZTG, "超值团购");
