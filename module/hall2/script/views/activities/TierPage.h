// Base class of pages with rewards for reaching goals, in several tiers. Each tier has a reward for
// each goal. The first tier is free. The others must be bought, and then also give the rewards for
// goals that were reached before. One button claims all rewards.
//
// The record has the goals, and the tiers in "shopInfo": {shopId, price, alreadyBuy, buyGrowId,
// buyGrowValue, awardItemInfo}. awardItemInfo has a reward {state, growId, growValue} for each
// goal. The layout needs the nodes of Activity/Tiers.layout, or some of them.
#pragma once

#include "module/hall2/script/views/activities/ActivityPage.h"

struct TierPageConfig {
  const char *layout, *request, *claimRequest;
  const char *pointsField, *goalsField;  // fields: the player's points, and the goals
  std::vector<const char*> tierNames;
  const char *pointsTemplate = "{}", *goalTemplate = "{}";
  const char* priceSuffix = "元解锁";
  Parts::FillFunction fillItem = showItemWithUsualAmount;
};

class TierPage : public ActivityPage {
 protected:
  explicit TierPage(const TierPageConfig& pageConfig)
      : ActivityPage(
            {.layout = pageConfig.layout,
             .request = pageConfig.request,
             .fieldsKeptIfMissing = {pageConfig.pointsField, pageConfig.goalsField, "shopInfo"}}),
        pageConfig_(pageConfig) {}

  void show(const Value& info) override;
  virtual void claimAll() { claimReward(pageConfig_.claimRequest, {}); }
  virtual void openUnlockPopup() { setShown("Panel_gift", true); }

  const TierPageConfig& pageConfig() const { return pageConfig_; }
  Value shownTiers() const {
    return firstFew(currentInfo()["shopInfo"], pageConfig_.tierNames.size());
  }

 private:
  void showTierHeaders(const Value& tiers);
  void showGoals(const Value& goals, const Value& tiers, int64_t ownPoints);

  const TierPageConfig pageConfig_;
};

bool hasClaimableTierReward(const Value& tiers);

// Shows what each purchase contains: a Panel_offer in Panel_offers for each tier that is for sale.
void showTiersForSale(const Parts& parts, const Value& tiers, const TierPageConfig& pageConfig);

// How far a progress bar is filled, in columns. It begins at the left edge of the first column and
// reaches the middle of a column at its goal.
float progressInColumns(const Value& goals, int64_t ownPoints, float columnsToFirstGoal = 0.5f);
