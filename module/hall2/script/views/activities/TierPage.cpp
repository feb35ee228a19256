#include "module/hall2/script/views/activities/TierPage.h"

namespace {

std::string filled(const char* text, const Value& number) {
  return replaceAll(text, "{}", number.toText("0"));
}

const char* nameOf(const TierStyle& style, size_t tier) {
  return style.names.at(std::min(tier, style.names.size() - 1));
}

bool isLocked(const Value& tiers, size_t tier) {
  return tier > 0 && !tiers[tier]["alreadyBuy"].toBool();
}

}  // namespace

bool hasReadyTier(const Value& tiers) {
  return std::ranges::any_of(tiers, [](const Value& tier) {
    return std::ranges::any_of(tier["awardItemInfo"], [](const Value& award) {
      return award["state"] == int(AwardState::Claimable);
    });
  });
}

float progressInColumns(const Value& goals, int64_t own, float first) {
  float reach = 0, from = 0;
  for (size_t i = 0; i < goals.size(); ++i) {
    const auto goal = float(goals[i].toInt());
    const float length = i == 0 ? first : 1;
    if (float(own) < goal) return reach + length * (float(own) - from) / (goal - from);
    reach += length;
    from = goal;
  }
  return reach;
}

void TierPage::show(const Value& info) {
  const Value tiers = this->tiers(), &own = info[style_.own];
  showPeriod("Text_time");
  setText("Text_own", filled(style_.ownText, own), 240);
  if (!all("Panel_heads").empty()) showHeads(tiers);
  showGoals(info[style_.goals], tiers, own.toInt());
  if (!all("Panel_offers").empty()) showOffers(*this, tiers, style_);
  click("Button_all", SoundCue::None, [this] { takeAll(); });
  setEntryRedDot(hasReadyTier(tiers));
}

void TierPage::showHeads(const Value& tiers) {
  if (!all("Button_hide").empty())
    click("Button_hide", SoundCue::Close, [this] { setShown("Panel_gift", false); });
  fillPanel(
      "Panel_heads", "Panel_head", tiers,
      [&, this](const Row& row, const Value& tier) {
        const bool canBeBought = isLocked(tiers, row.index);
        row.setText("Text_name", nameOf(style_, row.index));
        row.setShown("Text_open", !canBeBought);
        row.setShown("Button_unlock", canBeBought);
        row.setText("Button_unlock", yuanText(tier["price"].toInt(), style_.price));
        row.click("Button_unlock", SoundCue::Open, [this] { unlock(); });
      },
      8);
}

void TierPage::showGoals(const Value& goals, const Value& tiers, int64_t own) {
  const float reach = progressInColumns(goals, own);
  fillList("ListView_goals", "Panel_goal", goals, [&, this](const Row& row, const Value& goal) {
    Value awards = Value::list();
    bool isReached = false;
    for (const Value& tier : tiers) {
      awards.push(tier["awardItemInfo"][row.index]);
      isReached = isReached || tier["awardItemInfo"][row.index]["state"].toInt() > 0;
    }
    row.setText("Text_goal", filled(style_.goalText, goal), 150);
    row.setShown("Panel_ahead", !isReached);
    row.fillPanel(
        "Panel_awards", "Panel_award", awards,
        [&, this](const Row& cell, const Value& award) {
          const auto state = AwardState(award["state"].toInt());
          cell.setShown("Image_ready",
                        state == AwardState::Claimable && !isLocked(tiers, cell.index));
          cell.setShown("Image_taken", state == AwardState::Claimed);
          cell.setShown("Image_lock", isLocked(tiers, cell.index));
          cell.fillPanel("Panel_items", "Panel_item", itemsOf(award), style_.item, 4);
        },
        8);
    if (row.all("LoadingBar_before").empty()) return;
    const auto half = [&](const char* bar, float from) {
      row.part<LoadingBar>(bar).setPercent(std::clamp((reach - from) * 200, 0.f, 100.f));
    };
    half("LoadingBar_before", float(row.index));
    half("LoadingBar_after", float(row.index) + 0.5f);
    row.setShown("Panel_after", row.index + 1 < goals.size());
  });
}

// The first item is the main one and is shown separately.
void showOffers(const Parts& parts, const Value& tiers, const TierStyle& style) {
  Value sold = Value::list();
  for (size_t i = 1; i < tiers.size(); ++i) sold.push(tiers[i]);
  parts.fillPanel("Panel_offers", "Panel_offer", sold, [&](const Row& row, const Value& tier) {
    Value items = itemsOf(tier["buyGrowId"], tier["buyGrowValue"]);
    row.setText("Text_name", nameOf(style, row.index + 1));
    row.setShown("Text_gold", !items.empty());
    row.setShown("Image_icon", !items.empty());
    if (!items.empty()) {
      const int first = int(items[0]["growId"].toInt());
      row.setText("Text_gold", itemText(first, items[0]["value"].toInt(), kUsual), 300);
      showItemIcon(row.part<Sprite>("Image_icon"), first);
      items.eraseAt(0);
    }
    row.fillPanel("Panel_items", "Panel_item", items, style.item, 6);
    const int64_t rebate = tier.has("rebate") ? tier["rebate"].toInt() : 0;
    row.setShown("Text_rebate", rebate > 0);
    row.setText("Text_rebate", "返利" + std::to_string(rebate) + "%");
    buyButton(row.part<Button>("Button_buy"), int(tier["shopId"].toInt()), tier["price"].toInt(),
              tier["alreadyBuy"].toBool(), {style.price});
  });
}
