// For players who return after a long time: a reward for each day, packs, and rewards for payments.
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

// show() works out the red dots and sets up the tabs, and showList() fills the list of the chosen
// tab from the current record. Claims change fields of that record instead of keeping a state of
// their own in the page.
struct HGHD : ActivityPage {
  HGHD() : ActivityPage({"hall2/res/Activity/new/HGHD/HGHD.csb", "active_regress_info"}) {}

  // The order must match the images given to setTabs(), since the index of a tab is cast to this
  // type.
  enum Tab { Days, Packs, Payments };

  void show(const Value& info) override {
    showOfferCountdown(part<Label>("Text_activeTime"), info["activeEndTime"].toInt(),
                       TimeStyle::Hours);
    const bool hasDayReward = hasClaimableReward(info["signInfo"]),
               hasPaymentReward = hasClaimableReward(paymentTiers());
    // The packs have no red dot because they are bought, not claimed.
    setRedDot(part("Image_1"), hasDayReward);
    setRedDot(part("Image_3"), hasPaymentReward);
    setEntryRedDot(hasDayReward || hasPaymentReward);
    setTabs(
        {"Image_1", "Image_2", "Image_3"},
        [this](size_t tab) {
          tab_ = Tab(tab);
          showList();
        },
        size_t(tab_));
  }

  void showList() {
    // Days and payments share one list node and its row. The packs have a node of their own,
    // because they are laid out as a grid.
    setShown("ListView", tab_ != Packs);
    setShown("ListView_packs", tab_ == Packs);
    if (tab_ == Days)
      fillList("ListView", "Panel_item1", currentInfo()["signInfo"],
               [this](const Row& row, const Value& day) {
                 fillClaimRow(row, "第" + day["dayId"].toText() + "天", day,
                              [this, id = day["dayId"]] { claimDayReward(id); },
                              {.notReached = "签到", .claimable = "签到", .claimed = "已签到"});
               });
    else if (tab_ == Packs)
      fillGrid("ListView_packs", "Panel_item2", currentInfo()["shopInfo"],
               [](const Row& row, const Value& pack) { showGoods(row, pack, {"元购买"}); });
    else
      fillList("ListView", "Panel_item1", paymentTiers(),
               [this](const Row& row, const Value& tier) {
                 fillClaimRow(row, "累计充值" + tier["progress"].toText() + "元", tier,
                              [this, id = tier["id"]] { claimPaymentReward(id); },
                              {.notReached = "领取"});
               });
  }

  // With the state that fillClaimRow() needs.
  Value paymentTiers() const {
    // The server sends the goals and the total separately, so the state and the progress are
    // worked out here on every call. With 60 paid, a tier that needs 50 is reached and one that
    // needs 100 isn't.
    const int64_t paidTotal = currentInfo()["totalCharge"].toInt();
    Value tiers = Value::list();
    for (const Value& serverTier : currentInfo()["chargeInfo"]) {
      const int64_t neededTotal = serverTier["needCharge"].toInt();
      Value tier = withState(serverTier, paidTotal >= neededTotal);
      // `progress` exists just in this list, for the title of the row. The record doesn't get it.
      tier.set("progress", progressText(paidTotal, neededTotal));
      tiers.push(tier);
    }
    return tiers;
  }

  void claimDayReward(const Value& dayId) {
    // The days are identified by `dayId` instead of `id`, so the name of the field is passed too.
    claimReward("active_regress_sign", {{"dayId", dayId}}, [dayId](Value& info, const Value&) {
      markRewardClaimed(info.at("signInfo"), dayId, "dayId");
    });
  }

  void claimPaymentReward(const Value& tierId) {
    claimReward("active_regress_get_charge_award", {{"id", tierId}},
                [tierId](Value& info, const Value&) {
                  // Changes the entry in `chargeInfo`, not the list from paymentTiers(), which is
                  // built anew for each use and would lose the change.
                  setFieldById(info.at("chargeInfo"), {"id", tierId}, {"alreadyGetAward", true});
                });
  }

  // Kept when show() runs again, so that the player stays on his tab after a claim.
  Tab tab_ = Days;
};

}  // namespace

REGISTER_ACTIVITY(34, HGHD, "回归有礼");
