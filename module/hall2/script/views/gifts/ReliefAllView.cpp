// The relief centre: gold at intervals, immediately for players who share the game, and offers.
#include "module/hall2/script/component/Contacts.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/ReliefAllData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/public/script/utils/Items.h"

namespace {

// Shows the relief amount and some gold goods at once, but holds back the claim button until the
// server has told the waiting time. That time arrives through the relief store and goes to
// showWaitTime(), which offers either the claim or, during the wait, sharing. After sharing, the
// server is asked to clear the wait, and its reply leads to showWaitTime() again with 0.
class ReliefAllView : public ViewBase {
 public:
  ReliefAllView() : ViewBase("hall2/res/reliefall/ReliefallView.csb") {}

 protected:
  void onCreate() override {
    constexpr int kMaxVipLevel = 10;
    // Levels above 10 use the figures of level 10.
    const int vipLevel = std::min(data().player.getMemberInfo().level, kMaxVipLevel);
    setText("reliefMoney_Num", "X" + data().csv.getMember(vipLevel)["goldnumber"].toText());
    setText("Text_gift", "定时礼包 " + timedGiftPeriodText());
    observe(data().relief.changed, [this] { showWaitTime(data().relief.getTime()); });
    const auto requestRelief = [this] {
      loadFromServer(*this, "hall_relief_search", {{"isGet", true}});
    };
    // The loading sign goes up before the request, because showWaitTime() takes it down once the
    // answer is there.
    showLoadingInPlaceOf(part("Button_GetRelief"), requestRelief);
    requestRelief();
    click("Button_GetRelief", SoundCue::Open, [this] { claim(*this, "get_relief_fund"); });
    click("Button_share", SoundCue::Open, [this] { share(); });
    click("Button_offer", SoundCue::Open, [] { hall().open(offerWindowName()); });

    const Value goldGoods = firstFew(data().csv.getGameShopByGroupType(GoodsGroup::Gold), 3);
    const auto showGoldGoods = [](Row row, const Value& goods) {
      const Value item = CsvData::getShopInfoGrowId(goods);
      // showGoods() gets its items as lists, so the single item is wrapped in lists of one.
      showGoods(row, {{"shopId", goods["shopId"]},
                      {"growId", Value::list({item["growId"]})},
                      {"growValue", Value::list({item["growValue"]})}});
    };
    fillPanel("Panel_goods", "Panel_card", goldGoods, showGoldGoods, 8);
  }

 private:
  // isFristPay() is true if the first-charge offer is used up.
  static const char* offerWindowName() {
    // The order sets the priority: the first-charge offer comes before anything about the month
    // card.
    if (!ShopData::isFristPay()) return "showPayFirst";
    return ShopData::isCheckMonthCard() ? "showTimeAward" : "showMonthCard";
  }

  void showWaitTime(int64_t waitSeconds) {
    hideLoading(part("Button_GetRelief"));
    setEnabled("Button_GetRelief", waitSeconds <= 0);
    setShown("Button_share", waitSeconds > 0);
    // The wait is in seconds but the end time in milliseconds, hence the factor of 1000.
    showCountdown(
        part<Label>("Text_time"), VQTimeUtil::getCurrentServerTime() + waitSeconds * 1000,
        [this] { setEnabled("Button_GetRelief", true); },
        [](int64_t secondsLeft) {
          // Minutes are not split into hours: 90 seconds show as 1:30 and 3700 as 61:40.
          return textf("%d:%02d", int(secondsLeft / 60), int(secondsLeft % 60));
        });
  }

  void share() {
    shareGame(this, [this] {
      askServer(*this, "hall_relief_clearcd", {}, [this](const Value&) { showWaitTime(0); });
    });
  }
};

}  // namespace

REGISTER_VIEW(ReliefAllView);
