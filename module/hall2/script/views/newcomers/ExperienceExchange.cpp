// Newcomers exchange experience for rewards: a free one at each threshold, and more if they have
// bought the luxury or the supreme pack. The card of a pack shows what it gives each day. If the
// player buys it late, it has something extra.
#include "module/hall2/script/views/activities/TierPage.h"

namespace {

enum Extra { None, Late, Last };

// Appears for some seconds, again and again.
void flash(Node& node) {
  constexpr int kFlashTag = 1;
  node.stopActionByTag(kFlashTag);
  node.setOpacity(0);
  node.runAction(repeatForever(sequence(fadeIn(0.5), wait(5), fadeOut(0.5), wait(3))), kFlashTag);
}

class ExpExchange : public TierPage {
 protected:
  ExpExchange(const char* layout, const char* request, const char* claimRequest, bool hasExtra)
      : TierPage({.layout = layout,
                  .request = request,
                  .claimRequest = claimRequest,
                  .ownField = "curExp",
                  .goalsField = "expItems",
                  .tierNames = {"免费奖励", "豪华奖励", "至尊奖励"},
                  .ownText = "当前经验：{}",
                  .goalText = "{}经验"}),
        hasExtra_(hasExtra) {}

 private:
  void show(const Value& info) override {
    TierPage::show(info);
    const Value tiers = this->tiers();
    showTimeLeft("Text_time", info["alreadyActive"].toBool());
    click("Button_hide", SoundCue::Close, [this] {
      setShown("Panel_gift", false);
      showsDailyItems_ = {};
      showCards();
    });
    showCards();
    for (const auto& [tier, badge] : {std::pair(1, "Text_badge1"), {2, "Text_badge2"}}) {
      const Extra extra = extraOf(tiers[tier]);
      setShown(badge, extra != None && !tiers[tier]["alreadyBuy"].toBool());
      setText(badge, extra == Last ? "最后返奖!!" : "额外奖励!");
      flash(part(badge));
    }
  }

  Extra extraOf(const Value& tier) const {
    return hasExtra_ ? Extra(tier["extraAwardLevel"].toInt()) : None;
  }

  // A card for each pack that can still be bought.
  void showCards() {
    const Value tiers = this->tiers();
    Value cards = Value::list();
    for (size_t i = 1; i < tiers.size(); ++i)
      if (!tiers[i]["alreadyBuy"].toBool() && !tiers[i]["dailyGrowId"].empty())
        cards.push({{"tier", i}, {"pack", tiers[i]}});
    if (cards.empty()) setShown("Panel_gift", false);
    fillPanel("Panel_cards", "Panel_card", cards, [this](const Row& row, const Value& card) {
      fillCard(row, size_t(card["tier"].toInt()), card["pack"]);
    });
  }

  void fillCard(const Row& row, size_t tier, const Value& pack) {
    const Extra extra = showsDailyItems_.at(tier) ? None : extraOf(pack);
    const int64_t gold = pack["buyGrowValue"][0].toInt();
    flash(row.part("Image_flash"));
    row.setText("Text_name", style().tierNames.at(tier));
    row.setText("Text_gold", "金币x" + amountText(gold));
    row.setText("Text_about", extra == None ? "解锁后每日最高可得" : "额外奖励");
    row.setText("Text_extra", extra == None   ? ""
                              : extra == Last ? "最后返奖！！！\n今后购买将额外获得："
                                              : "错过活动不担心\n现在购买将额外获得：");
    const Value items = extra == None
                            ? itemsOf(pack["dailyGrowId"], pack["dailyGrowValue"])
                            : firstFew(itemsOf(pack["extraGrowId"], pack["extraGrowValue"]), 1);
    row.fillPanel("Panel_items", "Panel_item", items, showItemExactly, 6);
    row.setShown("Button_up", extra != None);
    row.click("Button_up", [this, tier] {
      showsDailyItems_.at(tier) = true;
      showCards();
    });
    setBuyButton(row.part<Button>("Button_buy"), int(pack["shopId"].toInt()), pack["price"].toInt(),
                 false, {style().priceText});
  }

  void unlock() override {
    blockTaps(0.5);
    TierPage::unlock();
  }
  void claimAll() override {
    blockTaps(0.5);
    claimReward(style().claimRequest, {{"id", -1}});
  }

  const bool hasExtra_;
  // By tier: the card shows the daily items again, not the extra.
  std::array<bool, 3> showsDailyItems_{};
};

struct JYDH : ExpExchange {
  JYDH()
      : ExpExchange("hall2/res/NewerAct/JYDH/JYDH.csb", "active_novice_exp_exchange_info",
                    "active_novice_exp_exchange_award", true) {}
};

struct XJYDH : ExpExchange {
  XJYDH()
      : ExpExchange("hall2/res/NewerAct/JYDH/XJYDH.csb", "active_new_exp_exchange_info",
                    "active_new_exp_exchange_award", false) {}
};

}  // namespace

REGISTER_ACTIVITY(208, JYDH, "经验兑换");
REGISTER_ACTIVITY(213, XJYDH, "新经验兑换");
