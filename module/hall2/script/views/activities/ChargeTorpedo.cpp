// A gift for today's payments, and others for all payments during the activity.
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

struct ChargeTorpedo : ActivityPage {
  ChargeTorpedo()
      : ActivityPage({"hall2/res/Activity/ChargeTorpedo.csb", "active_charge_torpedo"}) {}

  void show(const Value& info) override {
    const Value &todayGift = info["todayGift"], &totalGifts = info["totalGift"];
    const auto yuan = [](const Value& charge) { return charge.toText("0") + "元"; };
    showBanner("_active_img");
    showPeriod("_active_time", Period::YearMonthDay, "活动时间：", "至");
    setText("_today_r", "今日充值：" + yuan(info["todayCharge"]));
    setText("_all_r", "累计充值：" + yuan(info["totalCharge"]));
    setShown("_recharge_many", bool(todayGift));
    setShown("_recharge_Image", bool(todayGift));
    setShown("_Button_get", bool(todayGift));
    if (todayGift) {
      setText("_recharge_many", "当日充值" + yuan(todayGift["charge"]));
      showItemIcon(part<Sprite>("_recharge_Image"), int(todayGift["growId"][0].toInt()));
      showClaim(part<Button>("_Button_get"), todayGift, Today);
    }
    fillList("_rechargescroll", "_Recharge_item", totalGifts,
             [=, this](Row row, const Value& gift) {
               const int itemId = int(gift["growId"][0].toInt());
               row.setText("buy_money", "累计充值" + yuan(gift["charge"]), 150);
               showItemIcon(row.part<Sprite>("item_img"), itemId);
               row.setText("Text_num", itemAmount(itemId, gift["growValue"][0].toInt()));
               showClaim(row.part<Button>("Button_by"), gift, Total);
             });
    showArrows(part<ListView>("_rechargescroll"), part("_Button_left"), part("_Button_right"));
    setEntryRedDot(todayGift["state"] == int(AwardState::Claimable) ||
                   hasClaimableReward(totalGifts));
  }

  enum Kind { Today, Total };
  void showClaim(Button& button, const Value& gift, Kind kind) {
    setClaimButton(button, AwardState(gift["state"].toInt()), [=, this, id = gift["id"]] {
      claimReward("active_charge_torpedo_award", {{"type", int(kind)}, {"id", id}},
                  [=](Value& info, const Value&) {
                    if (kind == Today)
                      info.at("todayGift").set("state", int(AwardState::Claimed));
                    else
                      markRewardClaimed(info.at("totalGift"), id);
                  });
    });
  }
};

}  // namespace

REGISTER_ACTIVITY(6, ChargeTorpedo, "充值送弹头");
