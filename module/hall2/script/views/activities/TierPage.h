// Rewards for reaching thresholds, in tiers: the first is free, each of the others is unlocked with
// a purchase and pays for what was reached before, too. One button takes all that is ready.
//
// The record has the thresholds, and in "shopInfo" the tiers: {shopId, price, alreadyBuy,
// buyGrowId, buyGrowValue, awardItemInfo}, with an award {state, growId, growValue} for each
// threshold. The layout has the pieces of Activity/Tiers.layout, or some of them.
#pragma once

#include "module/hall2/script/views/activities/ActivityPage.h"

struct TierStyle {
  const char *layout, *request, *award;
  const char *own, *goals;         // fields: how far the player is, and the thresholds
  std::vector<const char*> names;  // of the tiers
  const char *ownText = "{}", *goalText = "{}";
  const char* price = "元解锁";
  Parts::Fill item = showUsual;
};

class TierPage : public ActivityPage {
 protected:
  explicit TierPage(const TierStyle& style)
      : ActivityPage(
            {.layout = style.layout, .request = style.request, .kept = {style.goals, "shopInfo"}}),
        style_(style) {}

  void show(const Value& info) override;
  virtual void takeAll() { claimReward(style_.award, {}); }
  virtual void unlock() { setShown("Panel_gift", true); }

  const TierStyle& style() const { return style_; }
  Value tiers() const { return firstFew(info()["shopInfo"], style_.names.size()); }

 private:
  void showHeads(const Value& tiers);
  void showGoals(const Value& goals, const Value& tiers, int64_t own);

  const TierStyle style_;
};

bool hasReadyTier(const Value& tiers);

// What each purchase gives at once: a Panel_offer in Panel_offers for each tier that is sold.
void showOffers(const Parts& parts, const Value& tiers, const TierStyle& style);

// How far a bar goes that starts at the left edge of the first column and passes the middle of each
// when its threshold is reached; in columns. The way to the first one may be a whole column, too.
float reachOf(const Value& goals, int64_t own, float first = 0.5f);
