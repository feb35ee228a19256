// A gift for today's payments, and others for all payments during the activity.
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

// The states of the gifts come from the server. show() displays them, and setGiftButton() serves
// both kinds of gift: it sends the claim and then marks the gift as claimed in the stored info.
struct ChargeTorpedo : ActivityPage {
  ChargeTorpedo()
      : ActivityPage({"hall2/res/Activity/ChargeTorpedo.csb", "active_charge_torpedo"}) {}

  void show(const Value& info) override {
    const Value &todayGift = info["todayGift"], &giftsForTotal = info["totalGift"];
    const auto paymentText = [](const Value& payment) { return payment.toText("0") + "元"; };
    showBanner("_active_img");
    showPeriod("_active_time", PeriodFormat::YearMonthDay, "活动时间：", "至");
    setText("_today_r", "今日充值：" + paymentText(info["todayCharge"]));
    setText("_all_r", "累计充值：" + paymentText(info["totalCharge"]));
    // There may be no gift for today. Its three nodes are hidden then, and the block below, which
    // reads the gift's fields, is skipped.
    setShown("_recharge_many", bool(todayGift));
    setShown("_recharge_Image", bool(todayGift));
    setShown("_Button_get", bool(todayGift));
    if (todayGift) {
      setText("_recharge_many", "当日充值" + paymentText(todayGift["charge"]));
      showItemIcon(part<Sprite>("_recharge_Image"), int(todayGift["growId"][0].toInt()));
      setGiftButton(part<Button>("_Button_get"), todayGift, Today);
    }
    fillList("_rechargescroll", "_Recharge_item", giftsForTotal,
             [=, this](Row row, const Value& gift) {
               // A gift is displayed by its first item, so the icon and the amount both use index
               // 0.
               const int itemId = int(gift["growId"][0].toInt());
               row.setText("buy_money", "累计充值" + paymentText(gift["charge"]), 150);
               showItemIcon(row.part<Sprite>("item_img"), itemId);
               row.setText("Text_num", itemAmountText(itemId, gift["growValue"][0].toInt()));
               setGiftButton(row.part<Button>("Button_by"), gift, Total);
             });
    // Comes after fillList(), so that the arrows are set up for the new rows.
    setUpScrollArrows(part<ListView>("_rechargescroll"), part("_Button_left"),
                      part("_Button_right"));
    // The dot covers both kinds: today's single gift and the list for the total.
    setEntryRedDot(todayGift["state"] == int(AwardState::Claimable) ||
                   hasClaimableReward(giftsForTotal));
  }

  // The values are sent to the server as "type", 0 for Today and 1 for Total, so the order must
  // not change.
  enum GiftKind { Today, Total };
  void setGiftButton(Button& button, const Value& gift, GiftKind giftKind) {
    // The id is copied, as the gift is a reference that may not last until the click.
    setClaimButton(button, AwardState(gift["state"].toInt()), [=, this, id = gift["id"]] {
      claimReward("active_charge_torpedo_award", {{"type", int(giftKind)}, {"id", id}},
                  [=](Value& info, const Value&) {
                    // Today's gift is a single object and can be set directly. The others are in a
                    // list, where the gift is found by its id.
                    if (giftKind == Today)
                      info.at("todayGift").set("state", int(AwardState::Claimed));
                    else
                      markRewardClaimed(info.at("totalGift"), id);
                  });
    });
  }
};

}  // namespace

REGISTER_ACTIVITY(6, ChargeTorpedo, "充值送弹头");
