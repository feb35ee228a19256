// Packs that also add gold to the player's pool. The more he buys, the higher is the multiplier of
// the pool. He can claim its gold at any time.
#include "module/hall2/script/component/RollingDigits.h"
#include "module/hall2/script/managers/PayWayManager.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/public/script/utils/Markup.h"

namespace {

// Shows the gold pool with its multiplier, the packs that fill it and a button to claim what is
// left in it. show() derives the purchase limit from the player's level and the unclaimed gold
// from two totals, then passes them on to the labels, the buttons and the red dot. The tables of
// tiers in the record drive the rest: multiplierTierFor() picks the tier for a number of
// purchases, and rules() writes the same tables out as text. Nothing is kept between two calls of
// show().
constexpr int kTopTierPurchases = 6;  // the multiplier doesn't grow after so many purchases
constexpr int kTopVipLevel = 10;

// The last tier that contains the number; null if none does.
const Value& lastTierContaining(const Value& tiers, int64_t number, const char* fromField,
                                const char* toField) {
  // Static, because the function returns a reference and callers index the result without a check.
  // A found tier is a reference into `tiers`, so that list must outlive the result.
  static const Value none;
  const Value* found = &none;
  // Both ends of a range belong to it, and the loop doesn't stop at the first match. With the
  // tiers 0-3 and 3-5, the number 3 gives the second one.
  for (const Value& tier : tiers)
    if (tier[fromField].toInt() <= number && number <= tier[toField].toInt()) found = &tier;
  return *found;
}

std::string poolMultiplierText(const Value& tier) {
  // The rate is in hundredths: 150 becomes "1.5". Only one decimal is shown, so 123 becomes "1.2".
  return textf("%.1f", tier["rate"].toDouble() / 100);
}

struct TQXG : ActivityPage {
  TQXG() : ActivityPage({"hall2/res/Activity/new/TQXG/TQXG.csb", "active_privilege_choose_info"}) {}

  void show(const Value& info) override {
    // The level selects the tier that holds the purchase limit. extraGoldPool still includes the
    // gold already received: a pool of 5000 with 2000 received leaves 3000 to claim.
    const int64_t vipLevel = data().player.getMemberInfo().level,
                  purchaseCount = info["alreadyBuyCount"].toInt(),
                  purchaseLimit = lastTierContaining(info["vipLimitCountInfo"], vipLevel, "minVip",
                                                     "maxVip")["limitCount"]
                                      .toInt(),
                  unclaimedGold = info["extraGoldPool"].toInt() - info["receiveGold"].toInt();
    showPeriod("Text_activeTime");
    showLimits(vipLevel, purchaseCount, purchaseLimit);
    setText("Text_jc_gold",
            "奖池金币（已x" + poolMultiplierText(multiplierTierFor(purchaseCount)) + "倍）");
    // The digits show the whole pool, while Text_receive_num below shows just the unclaimed rest.
    rollDigits(part("Panel_num"), 9, info["extraGoldPool"].toInt());
    setText("Text_receive_num", fullCountText(unclaimedGold));
    setEnabled("Button_receive", unclaimedGold > 0);
    setEntryRedDot(unclaimedGold > 0);
    // The handlers copy the count and the limit, so a click is judged by the numbers of this
    // drawing. At the limit the button still reacts, but with a hint instead of a payment.
    fillList("ListView", "Panel_item", info["shopInfo"], [=](const Row& row, const Value& pack) {
      row.fillPanel("Panel_items", "Panel_good", itemsOf(pack), showItemWithUsualAmount, 0);
      row.setText("Text_jc",
                  "奖池金币增加" + amountText(pack["extraGold"].toInt(), kAwardAmountStyle));
      row.setText("Button_buy", pack["giftName"], 150);
      row.click("Button_buy", SoundCue::Open, [=, id = int(pack["shopId"].toInt())] {
        purchaseCount < purchaseLimit ? payShopGoods(id) : newTip("剩余购买次数为0");
      });
    });
    click("Button_receive", SoundCue::Open,
          [this] { claimReward("active_privilege_choose_award", {}); });
    click("Button_help", SoundCue::Open, [this] { showRules(rules()); });
  }

  // From the sixth purchase on, the tier that starts at exactly 6 applies, whatever its upper end
  // is. If that tier is 6-6, nine purchases still get its rate, where a search by range would find
  // nothing.
  const Value& multiplierTierFor(int64_t purchaseCount) const {
    const Value& tiers = currentInfo()["rateInfo"];
    const auto topTier = std::ranges::find(
        tiers, kTopTierPurchases, [](const Value& tier) { return tier["buyCountMin"].toInt(); });
    // Without a tier that starts at 6, even high counts fall through to the search by range.
    if (purchaseCount >= kTopTierPurchases && topTier != tiers.end()) return *topTier;
    return lastTierContaining(tiers, purchaseCount, "buyCountMin", "buyCountMax");
  }

  // Level 0 gets its own sentence, since such a player is not a member yet. The limit is shown in
  // both cases.
  void showLimits(int64_t vipLevel, int64_t purchaseCount, int64_t purchaseLimit) {
    const std::string limitText = std::to_string(purchaseLimit);
    showMarkup("Text_tips",
               vipLevel == 0
                   ? "您还不是<a color=#fcff00>会员</a>玩家，只可购买<a color=#f6ff00>" +
                         limitText + "</a>次礼包哦"
                   : "<a color=#fcff00>会员" + std::to_string(vipLevel) +
                         "</a>玩家所享有购买次数为<a color=#f6ff00>" + limitText + "次</a>");
    showMarkup("Text_tips2", "已购买次数<a color=#fcff00>" + std::to_string(purchaseCount) + "/" +
                                 limitText + "</a>");
    // Hidden only if the player has bought something, has reached his limit and has the top level,
    // as there is nothing left to suggest then.
    setShown("Text_tip",
             purchaseCount < purchaseLimit || vipLevel < kTopVipLevel || purchaseCount == 0);
    // With a limit of 5 at level 3: no purchase gives the general invitation, two purchases give
    // the multiplier for the third, and five give the advice to raise the level. At level 10, two
    // purchases give the general invitation again.
    setText("Text_tip",
            purchaseCount == 0 || (purchaseCount < purchaseLimit && vipLevel >= kTopVipLevel)
                ? "（购买任意礼包，\n获得奖励）"
            : purchaseCount < purchaseLimit
                ? "（再购任意礼包，\n奖池x" +
                      poolMultiplierText(multiplierTierFor(purchaseCount + 1)) + "倍）"
                : "（提升会员等级，\n增加购买次数）");
  }

  void showMarkup(std::string_view name, const std::string& markup) {
    auto& label = part<RichText>(name);
    label.setAlign(Align::Center);
    setMarkup(label, markup, {{255, 255, 255}, 18});
  }

  std::vector<std::string> rules() const {
    std::string limitsText = "会员等级越高，可购买次数越多:\n",
                multipliersText = "购买次数越多，奖池加成越高:\n";
    int lineNumber = 0;
    // The wording depends on the lower end of the tier: 0 stands alone, 3 to 5 becomes "3-5", and
    // the top level 10 becomes "10及10以上" without an upper end.
    for (const Value& tier : currentInfo()["vipLimitCountInfo"]) {
      const std::string from = tier["minVip"].toText("0"), to = tier["maxVip"].toText();
      limitsText += "     (" + std::to_string(++lineNumber) + ")特权" + from +
                    (tier["minVip"] == 0              ? ""
                     : tier["minVip"] == kTopVipLevel ? "及" + from + "以上"
                                                      : "-" + to) +
                    "，可购买" + tier["limitCount"].toText("0") + "次\n";
    }
    // The second list has its own numbering, which starts at 1 again.
    lineNumber = 0;
    for (const Value& tier : currentInfo()["rateInfo"]) {
      const std::string from = tier["buyCountMin"].toText("0");
      const bool isTopTier = tier["buyCountMin"] == kTopTierPurchases;
      ++lineNumber;
      // Only the top tier and tiers for a single number of purchases get a line. A tier such as
      // 2-4 is left out.
      if (isTopTier || tier["buyCountMin"] == tier["buyCountMax"])
        multipliersText += "     (" + std::to_string(lineNumber) + ")购买" + from + "次" +
                           (isTopTier ? "及" + from + "次以上" : "") + "，奖池金币x" +
                           poolMultiplierText(tier) + "\n";
    }
    return {"购买活动礼包可额外获得奖池金币", "奖池金币需手动领取，会在活动结束后清零",
            "领取奖励后若再次购买了礼包，可再次获得提高倍数后的补齐奖励", limitsText,
            multipliersText};
  }
};

}  // namespace

REGISTER_ACTIVITY(30, TQXG, "特权选购");
