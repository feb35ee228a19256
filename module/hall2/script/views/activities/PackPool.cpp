// Packs that also add gold to the player's pool. The more he buys, the higher is the multiplier of
// the pool. He can claim its gold at any time.
#include "module/hall2/script/component/RollingDigits.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/public/script/utils/Markup.h"

namespace {

constexpr int kTopBandPurchases = 6;  // the multiplier doesn't grow after so many purchases
constexpr int kTopVipLevel = 10;

// The last band that contains the number; null if none does.
const Value& bandOf(const Value& bands, int64_t number, const char* fromField,
                    const char* toField) {
  static const Value none;
  const Value* found = &none;
  for (const Value& band : bands)
    if (band[fromField].toInt() <= number && number <= band[toField].toInt()) found = &band;
  return *found;
}

std::string rateText(const Value& band) { return textf("%.1f", band["rate"].toDouble() / 100); }

struct TQXG : ActivityPage {
  TQXG() : ActivityPage({"hall2/res/Activity/new/TQXG/TQXG.csb", "active_privilege_choose_info"}) {}

  void show(const Value& info) override {
    const int64_t vipLevel = data().player.getMemberInfo().level,
                  purchaseCount = info["alreadyBuyCount"].toInt(),
                  limit =
                      bandOf(info["vipLimitCountInfo"], vipLevel, "minVip", "maxVip")["limitCount"]
                          .toInt(),
                  goldLeft = info["extraGoldPool"].toInt() - info["receiveGold"].toInt();
    showPeriod("Text_activeTime");
    showLimits(vipLevel, purchaseCount, limit);
    setText("Text_jc_gold", "奖池金币（已x" + rateText(rateBandFor(purchaseCount)) + "倍）");
    rollDigits(part("Panel_num"), 9, info["extraGoldPool"].toInt());
    setText("Text_receive_num", allDigits(goldLeft));
    setEnabled("Button_receive", goldLeft > 0);
    setEntryRedDot(goldLeft > 0);
    fillList("ListView", "Panel_item", info["shopInfo"], [=](const Row& row, const Value& pack) {
      row.fillPanel("Panel_items", "Panel_good", itemsOf(pack), showItemExactly, 0);
      row.setText("Text_jc", "奖池金币增加" + amountText(pack["extraGold"].toInt(), kAwardStyle));
      row.setText("Button_buy", pack["giftName"], 150);
      row.click("Button_buy", SoundCue::Open, [=, id = int(pack["shopId"].toInt())] {
        purchaseCount < limit ? data().shop.payShopGoods(id) : newTip("剩余购买次数为0");
      });
    });
    click("Button_receive", SoundCue::Open,
          [this] { claimReward("active_privilege_choose_award", {}); });
    click("Button_help", SoundCue::Open, [this] { showRules(rules()); });
  }

  const Value& rateBandFor(int64_t purchases) const {
    const Value& bands = info()["rateInfo"];
    const auto top = std::ranges::find(
        bands, kTopBandPurchases, [](const Value& band) { return band["buyCountMin"].toInt(); });
    if (purchases >= kTopBandPurchases && top != bands.end()) return *top;
    return bandOf(bands, purchases, "buyCountMin", "buyCountMax");
  }

  void showLimits(int64_t vipLevel, int64_t purchaseCount, int64_t limit) {
    const std::string limitText = std::to_string(limit);
    showMarkup("Text_tips",
               vipLevel == 0
                   ? "您还不是<a color=#fcff00>会员</a>玩家，只可购买<a color=#f6ff00>" +
                         limitText + "</a>次礼包哦"
                   : "<a color=#fcff00>会员" + std::to_string(vipLevel) +
                         "</a>玩家所享有购买次数为<a color=#f6ff00>" + limitText + "次</a>");
    showMarkup("Text_tips2", "已购买次数<a color=#fcff00>" + std::to_string(purchaseCount) + "/" +
                                 limitText + "</a>");
    setShown("Text_tip", purchaseCount < limit || vipLevel < kTopVipLevel || purchaseCount == 0);
    setText("Text_tip",
            purchaseCount == 0 || (purchaseCount < limit && vipLevel >= kTopVipLevel)
                ? "（购买任意礼包，\n获得奖励）"
            : purchaseCount < limit
                ? "（再购任意礼包，\n奖池x" + rateText(rateBandFor(purchaseCount + 1)) + "倍）"
                : "（提升会员等级，\n增加购买次数）");
  }

  void showMarkup(std::string_view name, const std::string& markup) {
    auto& label = part<RichText>(name);
    label.setAlign(Align::Center);
    setMarkup(label, markup, {{255, 255, 255}, 18});
  }

  std::vector<std::string> rules() const {
    std::string limits = "会员等级越高，可购买次数越多:\n", rates = "购买次数越多，奖池加成越高:\n";
    int lineNumber = 0;
    for (const Value& band : info()["vipLimitCountInfo"]) {
      const std::string from = band["minVip"].toText("0"), to = band["maxVip"].toText();
      limits += "     (" + std::to_string(++lineNumber) + ")特权" + from +
                (band["minVip"] == 0              ? ""
                 : band["minVip"] == kTopVipLevel ? "及" + from + "以上"
                                                  : "-" + to) +
                "，可购买" + band["limitCount"].toText("0") + "次\n";
    }
    lineNumber = 0;
    for (const Value& band : info()["rateInfo"]) {
      const std::string from = band["buyCountMin"].toText("0");
      const bool isTop = band["buyCountMin"] == kTopBandPurchases;
      ++lineNumber;
      if (isTop || band["buyCountMin"] == band["buyCountMax"])
        rates += "     (" + std::to_string(lineNumber) + ")购买" + from + "次" +
                 (isTop ? "及" + from + "次以上" : "") + "，奖池金币x" + rateText(band) + "\n";
    }
    return {"购买活动礼包可额外获得奖池金币", "奖池金币需手动领取，会在活动结束后清零",
            "领取奖励后若再次购买了礼包，可再次获得提高倍数后的补齐奖励", limits, rates};
  }
};

}  // namespace

REGISTER_ACTIVITY(30, TQXG, "特权选购");
