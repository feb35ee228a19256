#include "module/hall2/script/views/activities/TierPage.h"

namespace {

std::string filledText(const char* text, const Value& number) {
  return replaceAll(text, "{}", number.toText("0"));
}

const char* tierName(const TierStyle& style, size_t tier) {
  return style.tierNames.at(std::min(tier, style.tierNames.size() - 1));
}

bool isLocked(const Value& tiers, size_t tier) {
  return tier > 0 && !tiers[tier]["alreadyBuy"].toBool();
}

}  // namespace

bool hasClaimableTier(const Value& tiers) {
  return std::ranges::any_of(tiers, [](const Value& tier) {
    return std::ranges::any_of(tier["awardItemInfo"], [](const Value& award) {
      return award["state"] == int(AwardState::Claimable);
    });
  });
}

float progressInColumns(const Value& goals, int64_t ownPoints, float firstLength) {
  float filledColumns = 0, previousGoal = 0;
  for (size_t i = 0; i < goals.size(); ++i) {
    const auto goal = float(goals[i].toInt());
    const float length = i == 0 ? firstLength : 1;
    if (float(ownPoints) < goal)
      return filledColumns + length * (float(ownPoints) - previousGoal) / (goal - previousGoal);
    filledColumns += length;
    previousGoal = goal;
  }
  return filledColumns;
}

void TierPage::show(const Value& info) {
  const Value tiers = this->tiers(), &ownPoints = info[style_.ownField];
  showPeriod("Text_time");
  setText("Text_own", filledText(style_.ownText, ownPoints), 240);
  if (!all("Panel_heads").empty()) showHeads(tiers);
  showGoals(info[style_.goalsField], tiers, ownPoints.toInt());
  if (!all("Panel_offers").empty()) showOffers(*this, tiers, style_);
  click("Button_all", SoundCue::None, [this] { claimAll(); });
  setEntryRedDot(hasClaimableTier(tiers));
}

void TierPage::showHeads(const Value& tiers) {
  if (!all("Button_hide").empty())
    click("Button_hide", SoundCue::Close, [this] { setShown("Panel_gift", false); });
  fillPanel(
      "Panel_heads", "Panel_head", tiers,
      [&, this](const Row& row, const Value& tier) {
        const bool canBeBought = isLocked(tiers, row.index);
        row.setText("Text_name", tierName(style_, row.index));
        row.setShown("Text_open", !canBeBought);
        row.setShown("Button_unlock", canBeBought);
        row.setText("Button_unlock", yuanText(tier["price"].toInt(), style_.priceText));
        row.click("Button_unlock", SoundCue::Open, [this] { unlock(); });
      },
      8);
}

void TierPage::showGoals(const Value& goals, const Value& tiers, int64_t ownPoints) {
  const float filledColumns = progressInColumns(goals, ownPoints);
  fillList("ListView_goals", "Panel_goal", goals, [&, this](const Row& row, const Value& goal) {
    Value awards = Value::list();
    bool isReached = false;
    for (const Value& tier : tiers) {
      awards.push(tier["awardItemInfo"][row.index]);
      isReached = isReached || tier["awardItemInfo"][row.index]["state"].toInt() > 0;
    }
    row.setText("Text_goal", filledText(style_.goalText, goal), 150);
    row.setShown("Panel_ahead", !isReached);
    row.fillPanel(
        "Panel_awards", "Panel_award", awards,
        [&, this](const Row& cell, const Value& award) {
          const auto state = AwardState(award["state"].toInt());
          cell.setShown("Image_ready",
                        state == AwardState::Claimable && !isLocked(tiers, cell.index));
          cell.setShown("Image_taken", state == AwardState::Claimed);
          cell.setShown("Image_lock", isLocked(tiers, cell.index));
          cell.fillPanel("Panel_items", "Panel_item", itemsOf(award), style_.fillItem, 4);
        },
        8);
    if (row.all("LoadingBar_before").empty()) return;
    const auto showHalf = [&](const char* bar, float from) {
      row.part<LoadingBar>(bar).setPercent(std::clamp((filledColumns - from) * 200, 0.f, 100.f));
    };
    showHalf("LoadingBar_before", float(row.index));
    showHalf("LoadingBar_after", float(row.index) + 0.5f);
    row.setShown("Panel_after", row.index + 1 < goals.size());
  });
}

// The first item is the main one and is shown separately.
void showOffers(const Parts& parts, const Value& tiers, const TierStyle& style) {
  Value soldTiers = Value::list();
  for (size_t i = 1; i < tiers.size(); ++i) soldTiers.push(tiers[i]);
  parts.fillPanel("Panel_offers", "Panel_offer", soldTiers, [&](const Row& row, const Value& tier) {
    Value items = itemsOf(tier["buyGrowId"], tier["buyGrowValue"]);
    row.setText("Text_name", tierName(style, row.index + 1));
    row.setShown("Text_gold", !items.empty());
    row.setShown("Image_icon", !items.empty());
    if (!items.empty()) {
      const int mainItemId = int(items[0]["growId"].toInt());
      row.setText("Text_gold", itemText(mainItemId, items[0]["value"].toInt(), kUsualStyle), 300);
      showItemIcon(row.part<Sprite>("Image_icon"), mainItemId);
      items.eraseAt(0);
    }
    row.fillPanel("Panel_items", "Panel_item", items, style.fillItem, 6);
    const int64_t rebate = tier.has("rebate") ? tier["rebate"].toInt() : 0;
    row.setShown("Text_rebate", rebate > 0);
    row.setText("Text_rebate", "返利" + std::to_string(rebate) + "%");
    setBuyButton(row.part<Button>("Button_buy"), int(tier["shopId"].toInt()), tier["price"].toInt(),
                 tier["alreadyBuy"].toBool(), {style.priceText});
  });
}
