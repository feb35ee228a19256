/*
 * Draws a grid of rewards, with a row for each goal and a cell for each tier, and the offers of
 * the tiers that can be bought. show() takes the tiers from shownTiers() and passes them on to the
 * headers, goals and offers, leaving out headers or offers if the layout has no panel for them.
 * The position of a tier in that list is its identity everywhere: it selects the name, the lock
 * and the cell, so the order must not change on the way. Index 0 is the free tier.
 */
#include "module/hall2/script/views/activities/TierPage.h"

namespace {

std::string textWithNumber(const char* textTemplate, const Value& number) {
  return replaceAll(textTemplate, "{}", number.toText("0"));
}

// Tiers beyond the last name reuse it: with three names, index 3 gives the third. shownTiers()
// never has that many, but showTiersForSale() can be given a longer list. The configuration needs
// at least one name.
const char* tierName(const TierPageConfig& pageConfig, size_t tierIndex) {
  return pageConfig.tierNames.at(std::min(tierIndex, pageConfig.tierNames.size() - 1));
}

// The first tier counts as open whatever its alreadyBuy says.
bool isLocked(const Value& tiers, size_t tierIndex) {
  return tierIndex > 0 && !tiers[tierIndex]["alreadyBuy"].toBool();
}

}  // namespace

bool hasClaimableTierReward(const Value& tiers) {
  return std::ranges::any_of(tiers, [](const Value& tier) {
    return std::ranges::any_of(tier["awardItemInfo"], [](const Value& award) {
      return award["state"] == int(AwardState::Claimable);
    });
  });
}

// Goals must be in ascending order, since the first one that isn't reached ends the loop. With
// goals 100 and 300 and the default half column, 50 points give 0.25, 100 give 0.5, 200 give 0.5 +
// 100 / 200 = 1, and 300 or more give 1.5.
float progressInColumns(const Value& goals, int64_t ownPoints, float columnsToFirstGoal) {
  float filledColumns = 0, previousGoal = 0;
  for (size_t i = 0; i < goals.size(); ++i) {
    const auto goal = float(goals[i].toInt());
    const float columnsToGoal = i == 0 ? columnsToFirstGoal : 1;
    // Two equal goals don't lead to a division by zero: if the previous goal is reached, so is its
    // equal, and this branch isn't taken.
    if (float(ownPoints) < goal)
      return filledColumns +
             columnsToGoal * (float(ownPoints) - previousGoal) / (goal - previousGoal);
    filledColumns += columnsToGoal;
    previousGoal = goal;
  }
  return filledColumns;
}

void TierPage::show(const Value& info) {
  // The tiers are cut to the number of configured names, so extra ones in the record get no column
  // here.
  const Value tiers = shownTiers(), &ownPoints = info[pageConfig_.pointsField];
  showPeriod("Text_time");
  setText("Text_own", textWithNumber(pageConfig_.pointsTemplate, ownPoints), 240);
  if (!findAll("Panel_heads").empty()) showTierHeaders(tiers);
  showGoals(info[pageConfig_.goalsField], tiers, ownPoints.toInt());
  if (!findAll("Panel_offers").empty()) showTiersForSale(*this, tiers, pageConfig_);
  click("Button_all", SoundCue::None, [this] { claimAll(); });
  setEntryRedDot(hasClaimableTierReward(tiers));
}

void TierPage::showTierHeaders(const Value& tiers) {
  if (!findAll("Button_hide").empty())
    click("Button_hide", SoundCue::Close, [this] { setShown("Panel_gift", false); });
  fillPanel(
      "Panel_heads", "Panel_head", tiers,
      [&, this](const Row& row, const Value& tier) {
        const bool canBeBought = isLocked(tiers, row.index);
        row.setText("Text_name", tierName(pageConfig_, row.index));
        row.setShown("Text_open", !canBeBought);
        row.setShown("Button_unlock", canBeBought);
        row.setText("Button_unlock", yuanText(tier["price"].toInt(), pageConfig_.priceSuffix));
        row.click("Button_unlock", SoundCue::Open, [this] { openUnlockPopup(); });
      },
      8);
}

void TierPage::showGoals(const Value& goals, const Value& tiers, int64_t ownPoints) {
  const float filledColumns = progressInColumns(goals, ownPoints);
  fillList("ListView_goals", "Panel_goal", goals, [&, this](const Row& row, const Value& goal) {
    Value awards = Value::list();
    bool isReached = false;
    // The record stores rewards by tier, but a row needs them by goal. Row 2 therefore collects
    // element 2 of each tier's awardItemInfo, in tier order. One reward with a state above 0 is
    // enough for the goal to count as reached.
    for (const Value& tier : tiers) {
      awards.push(tier["awardItemInfo"][row.index]);
      isReached = isReached || tier["awardItemInfo"][row.index]["state"].toInt() > 0;
    }
    row.setText("Text_goal", textWithNumber(pageConfig_.goalTemplate, goal), 150);
    row.setShown("Panel_ahead", !isReached);
    row.fillPanel(
        "Panel_awards", "Panel_award", awards,
        [&, this](const Row& cell, const Value& award) {
          // cell.index is the index of the tier, because the awards were pushed in tier order. A
          // claimable reward of a locked tier shows the lock and not the ready mark.
          const auto state = AwardState(award["state"].toInt());
          cell.setShown("Image_ready",
                        state == AwardState::Claimable && !isLocked(tiers, cell.index));
          cell.setShown("Image_taken", state == AwardState::Claimed);
          cell.setShown("Image_lock", isLocked(tiers, cell.index));
          cell.fillPanel("Panel_items", "Panel_item", itemsOf(award), pageConfig_.fillItem, 4);
        },
        8);
    // Rows without the two half bars are complete at this point.
    if (row.findAll("LoadingBar_before").empty()) return;
    // Each row draws its column of the common bar in two halves, and a half column times 200 is
    // 100 percent. With 1.25 columns filled, row 0 has both halves full, row 1 has its first half
    // at 50 percent and its second at 0 after clamping.
    const auto fillHalfBar = [&](const char* bar, float startColumn) {
      row.part<LoadingBar>(bar).setPercent(
          std::clamp((filledColumns - startColumn) * 200, 0.f, 100.f));
    };
    fillHalfBar("LoadingBar_before", float(row.index));
    fillHalfBar("LoadingBar_after", float(row.index) + 0.5f);
    // The last row has no second half, because progressInColumns() ends in the middle of the last
    // column.
    row.setShown("Panel_after", row.index + 1 < goals.size());
  });
}

// The first item is the main one and is shown separately.
void showTiersForSale(const Parts& parts, const Value& tiers, const TierPageConfig& pageConfig) {
  Value tiersForSale = Value::list();
  // Starts at 1 to leave out the free tier. Indexes in the offers are thus one lower than in the
  // tiers, which is why the name is looked up with row.index + 1.
  for (size_t i = 1; i < tiers.size(); ++i) tiersForSale.push(tiers[i]);
  parts.fillPanel(
      "Panel_offers", "Panel_offer", tiersForSale, [&](const Row& row, const Value& tier) {
        Value items = itemsOf(tier["buyGrowId"], tier["buyGrowValue"]);
        row.setText("Text_name", tierName(pageConfig, row.index + 1));
        row.setShown("Text_gold", !items.empty());
        row.setShown("Image_icon", !items.empty());
        if (!items.empty()) {
          const int mainItemId = int(items[0]["growId"].toInt());
          row.setText("Text_gold",
                      itemText(mainItemId, items[0]["value"].toInt(), kUsualAmountStyle), 300);
          showItemIcon(row.part<Sprite>("Image_icon"), mainItemId);
          // Removed only after its id and amount were used, so that the panel below lists just the
          // remaining items.
          items.eraseAt(0);
        }
        row.fillPanel("Panel_items", "Panel_item", items, pageConfig.fillItem, 6);
        const int64_t rebatePercent = tier.has("rebate") ? tier["rebate"].toInt() : 0;
        row.setShown("Text_rebate", rebatePercent > 0);
        row.setText("Text_rebate", "返利" + std::to_string(rebatePercent) + "%");
        setBuyButton(row.part<Button>("Button_buy"), int(tier["shopId"].toInt()),
                     tier["price"].toInt(), tier["alreadyBuy"].toBool(), {pageConfig.priceSuffix});
      });
}
