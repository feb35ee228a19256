// Base class of pages with rewards for reaching thresholds, in several tiers. The first tier is
// free. The others must be bought, and then also give the rewards for thresholds that were reached
// before. One button claims all rewards.
//
// The record has the thresholds, and the tiers in "shopInfo": {shopId, price, alreadyBuy,
// buyGrowId, buyGrowValue, awardItemInfo}. awardItemInfo has a reward {state, growId, growValue}
// for each threshold. The layout needs the nodes of Activity/Tiers.layout, or some of them.
#pragma once

#include "module/hall2/script/views/activities/ActivityPage.h"

struct TierStyle {
  const char *layout, *request, *claimRequest;
  const char *ownField, *goalsField;  // fields: the player's progress, and the thresholds
  std::vector<const char*> tierNames;
  const char *ownText = "{}", *goalText = "{}";
  const char* priceText = "元解锁";
  Parts::Fill fillItem = showItemExactly;
};

class TierPage : public ActivityPage {
 protected:
  explicit TierPage(const TierStyle& style)
      : ActivityPage({.layout = style.layout,
                      .request = style.request,
                      .keptIfMissing = {style.goalsField, "shopInfo"}}),
        style_(style) {}

  void show(const Value& info) override;
  virtual void claimAll() { claimReward(style_.claimRequest, {}); }
  virtual void unlock() { setShown("Panel_gift", true); }

  const TierStyle& style() const { return style_; }
  Value tiers() const { return firstFew(info()["shopInfo"], style_.tierNames.size()); }

 private:
  void showHeads(const Value& tiers);
  void showGoals(const Value& goals, const Value& tiers, int64_t ownPoints);

  const TierStyle style_;
};

bool hasClaimableTier(const Value& tiers);

// Shows what each purchase contains: a Panel_offer in Panel_offers for each tier that is sold.
void showOffers(const Parts& parts, const Value& tiers, const TierStyle& style);

// How far a progress bar is filled, in columns. It begins at the left edge of the first column and
// reaches the middle of a column at its threshold. `firstLength` is the distance to the first
// threshold.
float progressInColumns(const Value& goals, int64_t ownPoints, float firstLength = 0.5f);
