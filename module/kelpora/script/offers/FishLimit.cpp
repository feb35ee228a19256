// The limited gift pack of a zone. VIP players get an additional item, which depends on their
// level.
#include "engine/node/Label.h"
#include "engine/ui/Button.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Buttons.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/offers/Offers.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/component/Countdown.h"
#include "module/public/script/utils/Items.h"

namespace {

// Only the first item of a record is used.
Value firstItem(const Value& record) {
  // A record without items gives an empty Value, which counts as false. The callers use that to
  // skip the record.
  const Value items = itemsOf(record);
  return items.empty() ? Value() : items[0];
}

std::string vipText(int64_t vipLevel) {
  // Level 0 is shown as 1, so a player without VIP sees the first level that he could reach.
  return "会员" + std::to_string(std::max<int64_t>(vipLevel, 1));
}

std::string vipLevelsText(const Value& tier) {
  // Levels 2 to 4 give "会员2-4", and 5 to 5 gives "会员5". Only the lower bound is raised to 1, so 0
  // to 2 gives "会员1-2".
  const int64_t minLevel = tier["minVip"].toInt(), maxLevel = tier["maxVip"].toInt();
  return minLevel == maxLevel ? vipText(minLevel)
                              : vipText(minLevel) + "-" + std::to_string(maxLevel);
}

// Drops tiers without both bounds or without an item. The code that shows a tier can then read
// these without checking them again.
Value tiersOf(const Value& vipInfo) {
  Value tiers = Value::list();
  for (const Value& tier : vipInfo)
    if (tier.has("minVip") && tier.has("maxVip") && firstItem(tier)) tiers.push(tier);
  return tiers;
}

struct FishLimitVipInfo : ViewBase {
  FishLimitVipInfo() : ViewBase("kelpora/res/popup/FishLimitVipInfo.csb") {}

  void onCreate() override {
    fillList("ListView_view", "Panel_base", tiersOf(arguments()), [](Row row, const Value& tier) {
      row.setText("Text_vipWord", vipLevelsText(tier));
      showItem(Row(row.part("Panel_item")), firstItem(tier));
    });
  }
};
REGISTER_POPUP("fishLimitVipInfo", FishLimitVipInfo);

class FishLimit : public OfferPopup {
 public:
  FishLimit() : OfferPopup("kelpora/res/popup/FishLimit.csb") {}

  // Also called for a popup that is already open, when the server sends the offer again. So both
  // cases of a condition have to be set here, not just the one that shows something.
  void showOffer(const Value& record) override {
    const Value& goods = record["shopInfo"];
    const int64_t purchaseLimit = goods["limitCount"].toInt();
    // A limit of 0 means no limit: the pack is never sold out and the text is empty. With a limit
    // of 3, the third purchase makes it sold out.
    const bool isSoldOut = purchaseLimit > 0 && goods["alreadyBuyCount"].toInt() >= purchaseLimit;
    setText("Text_buyCount", purchaseLimit > 0 ? "限购" + goods["alreadyBuyCount"].toText() + "/" +
                                                     goods["limitCount"].toText() + "次"
                                               : "");
    showOfferCountdown(part<Label>("Text_time"), goods["endTime"].toInt(), TimeStyle::Clock);
    constexpr size_t kMaxGuaranteedItems = 3, kMaxRandomItems = 5;
    fillPanel("Panel_sure", "Panel_item", firstFew(itemsOf(goods), kMaxGuaranteedItems), showItem);
    Value randomItems = Value::list();
    // A random record without an item is left out before the list is cut to 5, so it doesn't take
    // up a place.
    for (const Value& randomRecord : goods["randomInfo"])
      if (const Value item = firstItem(randomRecord)) randomItems.push(item);
    setShown("Text_random", !randomItems.empty());
    fillPanel("Panel_random", "Panel_item", firstFew(randomItems, kMaxRandomItems), showItem);
    showVipItem(tiersOf(goods["vipInfo"]));
    const int shopId = int(goods["shopId"].toInt());
    // An offer without a shop id or a price can't be bought, so its button is hidden. The price is
    // passed on only if there is an id.
    setShown("Button_buy", shopId && goods["price"].toInt() > 0);
    if (shopId)
      setBuyButton(part<Button>("Button_buy"), shopId, goods["price"].toInt(), isSoldOut,
                   {"元购买", "已售罄"});
  }

 private:
  // Shows the additional item for the player's VIP level, or the first one if there is none for it.
  void showVipItem(const Value& tiers) {
    setShown("Panel_vip", !tiers.empty());
    // The code below reads tiers[0], so an empty list has to stop here.
    if (tiers.empty()) return;
    const int64_t vipLevel = data().player.count(Grow::VIP);
    const Value* ownTier = nullptr;
    // Both bounds belong to the tier. If ranges overlap, the last match wins. The pointer refers
    // into `tiers`, which outlives it.
    for (const Value& tier : tiers)
      if (tier["minVip"].toInt() <= vipLevel && vipLevel <= tier["maxVip"].toInt()) ownTier = &tier;
    // With VIP level 2 and tiers 3-5 and 6-8 there is no match, so "会员3" and the first tier's item
    // are shown.
    setText("Text_vipWord", vipText(ownTier ? vipLevel : tiers[0]["minVip"].toInt()));
    setShown("Text_orn", !ownTier || vipLevel == 0);
    showItem(Row(part("Panel_vipItem")), firstItem(ownTier ? *ownTier : tiers[0]));
    // The list is captured by value, as the caller passes a temporary that is gone by the time of
    // the tap.
    click("Button_vipBut", SoundCue::Open, [tiers] { showPopup("fishLimitVipInfo", tiers); });
  }
};
REGISTER_POPUP("fishlimit", FishLimit);

}  // namespace
