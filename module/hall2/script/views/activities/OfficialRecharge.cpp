// Rewards for a single large payment, and for the total of today's payments. The page recommends a
// pack whose price is high enough.
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

enum PaymentKind { SinglePayment = 1, AllPayments };

struct ZSLC : ActivityPage {
  ZSLC()
      : ActivityPage({"hall2/res/Activity/new/ZSLC/ZSLC.csb", "active_official_recharge_info"}) {}

  void show(const Value& info) override {
    const int64_t packPrice = info["shopPrice"].toInt(), paidTotal = info["curTotalCharge"].toInt();
    const AwardState singlePaymentRewardState =
        info["chargeTaskAlreadyGetAward"].toBool()
            ? AwardState::Claimed
            : AwardState(info["curMaxCharge"].toInt() >= info["chargeTaskProgress"].toInt());
    showPeriod("Text_activeTime");
    setText("Text_tips", "今日单笔充值达到" + yuanText(packPrice) + "\n可额外领取");
    showItem(Row(part("Image_reward")), itemsOf(info["taskGrowId"], info["taskGrowValue"])[0]);
    setClaimButton(part<Button>("Button_receive"), singlePaymentRewardState,
                   [this] { claimPaymentReward(SinglePayment, 0); }, {.notReached = "领取"});
    setText("Button_buy", yuanText(packPrice, "元购买"));
    for (const char* button : {"Button_gift", "Button_buy"})
      click(button, SoundCue::Open, [this] {
        hall().open("showRecommendDailyGift",
                    {{"activityId", entry()["id"]}, {"activityType", entry()["type"]}});
      });

    Value tiers = Value::list();
    for (const Value& tier : info["officialRechargeTotalInfo"])
      tiers.push(withState(tier, paidTotal >= tier["totalProgress"].toInt()));
    fillList("ListView_charge", "Image_item", tiers, [=, this](const Row& row, const Value& tier) {
      fillClaimRow(row, "今日累充" + progressText(paidTotal, tier["totalProgress"].toInt()) + "元",
                   tier, [this, id = tier["id"]] { claimPaymentReward(AllPayments, id); },
                   {.notReached = "领取"});
    });
    setEntryRedDot(singlePaymentRewardState == AwardState::Claimable || hasClaimableReward(tiers));
  }

  void claimPaymentReward(PaymentKind paymentKind, const Value& tierId) {
    claimReward("active_official_recharge_get_award",
                {{"awardType", int(paymentKind)}, {"id", tierId}});
  }
};

// The recommended pack. Closes when it is bought.
class TJLB : public ViewBase {
 public:
  TJLB() : ViewBase("hall2/res/Activity/new/ZSLC/TJLB.csb") {}

 protected:
  void onCreate() override {
    closeOnMaskTap(SoundCue::Close);
    loadFromServer(*this, "active_official_recharge_info", arguments(),
                   [this](const Value& info) { show(info); });
    observe(data().shop.goodsPaid, [this](const Value&, int) { removeSelf(); });
  }

 private:
  void show(const Value& info) {
    const bool isBought = info["shopAlreadyBuy"].toBool();
    fillPanel("Panel_items", "Panel_item", itemsOf(info["shopGrowId"], info["shopGrowValue"]),
              showItem);
    setText("Text_limit", isBought ? "限购1/1" : "限购0/1");
    setBuyButton(part<Button>("Button_purchase"), int(info["shopId"].toInt()),
                 info["shopPrice"].toInt(), isBought, {"元购买"});
  }
};

}  // namespace

REGISTER_VIEW(TJLB);
REGISTER_ACTIVITY(60, ZSLC, "正式累充");
