// Packs for money, and next to them a free gift: once a day, or when the player has earned it.
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

class GiftAndPacks : public ActivityPage {
 protected:
  using PeriodFormat = ActivityPage::PeriodFormat;
  // What differs between the pages: the request that claims the gift, its state and texts, and how
  // the record changes after a claim.
  struct Gift {
    const char* claimRequest;
    AwardState state;
    ClaimTexts buttonTexts;
    ActivityPage::RecordChange applyClaim;
  };
  using ActivityPage::ActivityPage;

  void showPacksAndGift(const Value& info, PeriodFormat format, const Gift& gift) {
    showPeriod("Text_activeTime", format);
    fillPanel("Panel_gifts", "Panel_gift", info["shopInfo"], [](const Row& row, const Value& pack) {
      // An original price of 0 means that there is none to show, so the text is cleared.
      const int64_t originalPrice = pack["originalPrice"].toInt();
      showGoods(row, pack, {"元购买", "已售罄"});
      row.setText("Text_old", originalPrice ? "原价" + yuanText(originalPrice) : "");
    });
    fillPanel("Panel_extra/Panel_items", "Panel_item", itemsOf(info), showItem);
    // The handler copies the two fields it needs. gift refers to a temporary made in the
    // subclass's show(), which is gone by the time of a click.
    setClaimButton(
        part<Button>("Button_receive"), gift.state,
        [this, claimRequest = gift.claimRequest, applyClaim = gift.applyClaim] {
          claimReward(claimRequest, {}, applyClaim);
        },
        gift.buttonTexts);
    setEntryRedDot(gift.state == AwardState::Claimable);
  }
};

struct YQHL : GiftAndPacks {
  YQHL() : GiftAndPacks({"hall2/res/Activity/new/YQHL/YQHL.csb", "active_vitality_info"}) {}

  void show(const Value& info) override {
    // status is cast directly, so its numbers must match those of AwardState. The claim writes
    // Claimed back as such a number.
    showPacksAndGift(
        info, PeriodFormat::YearMonthDay,
        {"active_vitality_receive_award",
         AwardState(info["status"].toInt()),
         {.notReached = "立即领取", .claimable = "立即领取"},
         [](Value& info, const Value&) { info.set("status", int(AwardState::Claimed)); }});
  }
};

struct MXLB : GiftAndPacks {
  MXLB() : GiftAndPacks({"hall2/res/Activity/new/MXLB/MXLB.csb", "active_superstar_info"}) {}

  void show(const Value& info) override {
    // Limits are applied to a copy, so the record keeps its full item lists. The gift shows up to
    // 3 items, the first two packs 3 each, and later packs 5.
    Value shownInfo = withItemLimit(info, 3);
    for (size_t i = 0; i < shownInfo["shopInfo"].size(); ++i)
      shownInfo.at("shopInfo").at(i) = withItemLimit(shownInfo["shopInfo"][i], i < 2 ? 3 : 5);
    // signIn is just yes or no, so the gift is either claimable or claimed, and no text for
    // notReached is given.
    showPacksAndGift(shownInfo, PeriodFormat::MonthDay,
                     {"active_superstar_sign_in",
                      info["signIn"].toBool() ? AwardState::Claimed : AwardState::Claimable,
                      {.claimable = "签到", .claimed = "已签到"},
                      [](Value& info, const Value&) { info.set("signIn", true); }});
  }
};

}  // namespace

REGISTER_ACTIVITY(51, MXLB, "明星礼包");
REGISTER_ACTIVITY(56, YQHL, "元气好礼");
