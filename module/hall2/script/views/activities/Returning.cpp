// For players who return after a long time: a reward for each day, packs, and rewards for payments.
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

struct HGHD : ActivityPage {
  HGHD() : ActivityPage({"hall2/res/Activity/new/HGHD/HGHD.csb", "active_regress_info"}) {}

  enum Tab { Days, Packs, Charges };

  void show(const Value& info) override {
    showOfferCountdown(part<Label>("Text_activeTime"), info["activeEndTime"].toInt(),
                       TimeStyle::Hours);
    const bool hasDayReward = hasClaimableReward(info["signInfo"]),
               hasChargeReward = hasClaimableReward(charges());
    setRedDot(part("Image_1"), hasDayReward);
    setRedDot(part("Image_3"), hasChargeReward);
    setEntryRedDot(hasDayReward || hasChargeReward);
    setTabs(
        {"Image_1", "Image_2", "Image_3"},
        [this](size_t tab) {
          tab_ = Tab(tab);
          showList();
        },
        size_t(tab_));
  }

  void showList() {
    setShown("ListView", tab_ != Packs);
    setShown("ListView_packs", tab_ == Packs);
    if (tab_ == Days)
      fillList("ListView", "Panel_item1", info()["signInfo"],
               [this](const Row& row, const Value& day) {
                 claimRow(row, "第" + day["dayId"].toText() + "天", day,
                          [this, id = day["dayId"]] { signIn(id); },
                          {.notReached = "签到", .claimable = "签到", .claimed = "已签到"});
               });
    else if (tab_ == Packs)
      fillGrid("ListView_packs", "Panel_item2", info()["shopInfo"],
               [](const Row& row, const Value& pack) { showGoods(row, pack, {"元购买"}); });
    else
      fillList("ListView", "Panel_item1", charges(), [this](const Row& row, const Value& tier) {
        claimRow(row, "累计充值" + tier["progress"].toText() + "元", tier,
                 [this, id = tier["id"]] { claimCharge(id); }, {.notReached = "领取"});
      });
  }

  // With the state that claimRow() needs.
  Value charges() const {
    const int64_t totalCharge = info()["totalCharge"].toInt();
    Value tiers = Value::list();
    for (const Value& charge : info()["chargeInfo"]) {
      const int64_t neededCharge = charge["needCharge"].toInt();
      Value tier = withState(charge, totalCharge >= neededCharge);
      tier.set("progress", progressText(totalCharge, neededCharge));
      tiers.push(tier);
    }
    return tiers;
  }

  void signIn(const Value& dayId) {
    claimReward("active_regress_sign", {{"dayId", dayId}}, [dayId](Value& info, const Value&) {
      markRewardClaimed(info.at("signInfo"), dayId, "dayId");
    });
  }

  void claimCharge(const Value& id) {
    claimReward("active_regress_get_charge_award", {{"id", id}}, [id](Value& info, const Value&) {
      setFieldById(info.at("chargeInfo"), {"id", id}, {"alreadyGetAward", true});
    });
  }

  Tab tab_ = Days;
};

}  // namespace

REGISTER_ACTIVITY(34, HGHD, "回归有礼");
