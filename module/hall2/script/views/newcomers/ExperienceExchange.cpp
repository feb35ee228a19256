// Newcomers exchange experience for rewards: a free one at each threshold, and more if they have
// bought the luxury or the supreme pack. The card of a pack shows what it gives each day. If the
// player buys it late, it has something extra.
#include "module/hall2/script/views/activities/TierPage.h"

namespace {

// The server's extraAwardLevel is cast to this type, so the values 0, 1 and 2 must stay as they
// are.
enum ExtraKind { NoExtra, LateExtra, FinalExtra };

// Appears for some seconds, again and again.
void flash(Node& node) {
  // Pages and cards are redrawn often. The tag finds the running animation and stops it, otherwise
  // a second one would change the opacity of the same node.
  constexpr int kFlashTag = 1;
  node.stopActionByTag(kFlashTag);
  node.setOpacity(0);
  // One round takes 9 seconds: half a second to appear, 5 visible, half a second to fade and 3
  // hidden.
  node.runAction(repeatForever(sequence(fadeIn(0.5), wait(5), fadeOut(0.5), wait(3))), kFlashTag);
}

// Adds the cards of the packs to the tier page. Tier 0 is the free one, 1 the luxury pack and 2
// the supreme pack, and this index is shared by the names, the badges and tiersShowingDailyItems_.
class ExpExchange : public TierPage {
 protected:
  ExpExchange(const char* layout, const char* request, const char* claimRequest,
              bool hasExtraRewards)
      : TierPage({.layout = layout,
                  .request = request,
                  .claimRequest = claimRequest,
                  .pointsField = "curExp",
                  .goalsField = "expItems",
                  .tierNames = {"免费奖励", "豪华奖励", "至尊奖励"},
                  .pointsTemplate = "当前经验：{}",
                  .goalTemplate = "{}经验"}),
        hasExtraRewards_(hasExtraRewards) {}

 private:
  // The base class fills the page first, because the highlights hidden below belong to its list.
  void show(const Value& info) override {
    TierPage::show(info);
    if (!info["alreadyActive"].toBool())  // then nothing can be claimed yet
      for (Node* highlight : findAll("ListView_goals/Image_ready")) highlight->setVisible(false);
    const Value tiers = shownTiers();
    showTimeLeft("Text_time", info["alreadyActive"].toBool());
    // Closing the panel also resets the flags and redraws the cards, so a pack with an extra shows
    // the extra again the next time.
    click("Button_hide", SoundCue::Close, [this] {
      setShown("Panel_gift", false);
      tiersShowingDailyItems_ = {};
      showCards();
    });
    showCards();
    // A badge is shown while its pack has an extra and isn't bought yet. The free tier has none.
    for (const auto& [tierIndex, badgeName] : {std::pair(1, "Text_badge1"), {2, "Text_badge2"}}) {
      const ExtraKind extraKind = extraKindOf(tiers[tierIndex]);
      setShown(badgeName, extraKind != NoExtra && !tiers[tierIndex]["alreadyBuy"].toBool());
      setText(badgeName, extraKind == FinalExtra ? "最后返奖!!" : "额外奖励!");
      flash(part(badgeName));
    }
  }

  // A page without extra rewards ignores the level from the server, so the badges and the cards
  // need no check of their own.
  ExtraKind extraKindOf(const Value& tier) const {
    return hasExtraRewards_ ? ExtraKind(tier["extraAwardLevel"].toInt()) : NoExtra;
  }

  // A card for each pack that can still be bought.
  void showCards() {
    const Value tiers = shownTiers();
    Value cards = Value::list();
    // Starts at 1 to leave out the free tier. The index is stored with the pack, because the
    // position of a card no longer tells its tier once a bought pack is skipped.
    for (size_t i = 1; i < tiers.size(); ++i)
      if (!tiers[i]["alreadyBuy"].toBool() && !tiers[i]["dailyGrowId"].empty())
        cards.push({{"tier", i}, {"pack", tiers[i]}});
    // When no pack is left to buy, the panel closes as well.
    if (cards.empty()) setShown("Panel_gift", false);
    fillPanel("Panel_cards", "Panel_card", cards, [this](const Row& row, const Value& card) {
      fillCard(row, size_t(card["tier"].toInt()), card["pack"]);
    });
  }

  void fillCard(const Row& row, size_t tierIndex, const Value& pack) {
    // Once the player has switched this card to the daily items it is treated as if it had no
    // extra, which changes the texts, the items and the button together.
    const ExtraKind extraKind = tiersShowingDailyItems_.at(tierIndex) ? NoExtra : extraKindOf(pack);
    // The first entry of the list is taken as the gold.
    const int64_t gold = pack["buyGrowValue"][0].toInt();
    flash(row.part("Image_flash"));
    row.setText("Text_name", pageConfig().tierNames.at(tierIndex));
    row.setText("Text_gold", "金币x" + amountText(gold));
    row.setText("Text_about", extraKind == NoExtra ? "解锁后每日最高可得" : "额外奖励");
    row.setText("Text_extra", extraKind == NoExtra      ? ""
                              : extraKind == FinalExtra ? "最后返奖！！！\n今后购买将额外获得："
                                                        : "错过活动不担心\n现在购买将额外获得：");
    // Of the extra items just the first is shown, while the daily ones are all passed on.
    const Value items = extraKind == NoExtra
                            ? itemsOf(pack["dailyGrowId"], pack["dailyGrowValue"])
                            : firstFew(itemsOf(pack["extraGrowId"], pack["extraGrowValue"]), 1);
    row.fillPanel("Panel_items", "Panel_item", items, showItemWithUsualAmount, 6);
    row.setShown("Button_up", extraKind != NoExtra);
    row.click("Button_up", [this, tierIndex] {
      // The flag has to be set before the redraw, since fillCard() reads it. "Button_up" is then
      // hidden, and closing the panel is the way back to the extra.
      tiersShowingDailyItems_.at(tierIndex) = true;
      showCards();
    });
    setBuyButton(row.part<Button>("Button_buy"), int(pack["shopId"].toInt()), pack["price"].toInt(),
                 false, {pageConfig().priceSuffix});
  }

  void openUnlockPopup() override {
    // Taps are blocked for half a second, so a quick second tap doesn't open the popup twice.
    blockTaps(0.5);
    TierPage::openUnlockPopup();
  }
  void claimAll() override {
    blockTaps(0.5);
    // One request with the id -1 takes the place of a request for each goal.
    claimReward(pageConfig().claimRequest, {{"id", -1}});
  }

  const bool hasExtraRewards_;
  // By tier: the card shows the daily items again, not the extra.
  std::array<bool, 3> tiersShowingDailyItems_{};
};

// 经验兑换, the exchange of experience.
struct JYDH : ExpExchange {
  JYDH()
      : ExpExchange("hall2/res/NewerAct/JYDH/JYDH.csb", "active_novice_exp_exchange_info",
                    "active_novice_exp_exchange_award", true) {}
};

// Its newer version.
struct XJYDH : ExpExchange {
  // With false as the last argument each tier has NoExtra, so the cards start with the daily items
  // and no badge appears.
  XJYDH()
      : ExpExchange("hall2/res/NewerAct/JYDH/XJYDH.csb", "active_new_exp_exchange_info",
                    "active_new_exp_exchange_award", false) {}
};

}  // namespace

REGISTER_ACTIVITY(208, JYDH, "经验兑换");
REGISTER_ACTIVITY(213, XJYDH, "新经验兑换");
