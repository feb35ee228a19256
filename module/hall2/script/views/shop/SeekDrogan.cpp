// The voyage to the dragons: packs contain dragons' tokens, which pay for prizes or a prize wheel.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/HeldBackPrizes.h"
#include "module/hall2/script/component/Stock.h"
#include "module/hall2/script/component/Wheel.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/ShopData.h"

namespace {

// Shows one tab per dragon with its pack, and a last tab with the prize wheels; the offers for
// exchange appear with both. loadInfo stores the server's reply in info_, and refresh redraws
// everything from it and from the two chosen indexes. drawPrize asks for a draw, and animateDraw
// turns the wheel to the prize in the reply. heldBackPrizes_ is set from that reply until shortly
// after the stop, and meanwhile blocks changes of tab or wheel and further draws. Payments,
// exchanges and finished draws lead back to loadInfo.
struct Dragon {
  int tokenId;
  const char *packName, *wheelName;
};
constexpr Dragon kDragons[] = {{Grow::SEEK_DROGAN_1_ID, "白龙礼包", "白龙奖盘"},
                               {Grow::SEEK_DROGAN_2_ID, "绿龙礼包", "绿龙奖盘"},
                               {Grow::SEEK_DROGAN_3_ID, "蓝龙礼包", "蓝龙奖盘"},
                               {Grow::SEEK_DROGAN_4_ID, "金龙礼包", "金龙奖盘"}};
constexpr size_t kWheelTab = std::size(kDragons);  // the index of the last tab

// Recognizes a wheel by the first token it costs. A wheel that costs something else gets an empty
// name.
const char* wheelNameOf(const Value& wheel) {
  for (const Dragon& dragon : kDragons)
    if (wheel["consumeGrowId"][0] == dragon.tokenId) return dragon.wheelName;
  return "";
}

// Both ends belong to the tier: 4 to 6 includes levels 4, 5 and 6.
bool includesLevel(const Value& tier, int vipLevel) {
  return tier["minVip"].toInt() <= vipLevel && vipLevel <= tier["maxVip"].toInt();
}

// The pack's additional items for VIP players: those for this level, or if it has none, those of
// the next level that has some.
const Value& tierFor(const Value& pack, int vipLevel) {
  // Static, because the function returns a reference and needs something to refer to when no tier
  // fits.
  static const Value none;
  const Value* nextTier = nullptr;
  for (const Value& tier : pack["vipInfo"]) {
    const bool isOwnTier = includesLevel(tier, vipLevel);
    if (isOwnTier && !tier["growId"].empty()) return tier;
    // Forgets a candidate from a lower level, which relies on tiers in ascending order. With items
    // in tiers 0 and 4 to 6 but none in 1 to 3, level 2 first notes tier 0, drops it at its own
    // tier, and ends with 4 to 6.
    if (isOwnTier) nextTier = nullptr;
    if (!nextTier && !tier["growId"].empty()) nextTier = &tier;
  }
  return nextTier ? *nextTier : none;
}

class SeekDrogan : public ViewBase {
 public:
  SeekDrogan() : ViewBase("hall2/res/seekDragon/seekDragonLayer.csb") {}

 protected:
  void onCreate() override {
    click("Button_help", SoundCue::Open, [] {
      showRules({"购买礼包时可获得不同的龙族信物;", "使用信物可兑换奖励，或者在信物奖盘处进行抽奖;",
                 "未使用的信物会存在于背包中，待下次寻龙远航活动开启时可继续使用。"});
    });
    click("Button_super", SoundCue::Open,
          [this] { hall().addView("SeekDroganVipLayer", {{"tiers", pack()["vipInfo"]}}); });
    click("Button_lottery", SoundCue::Open, [this] { drawPrize(); });
    observe(data().shop.goodsPaid, [this](const Value&, int group) {
      if (group == GoodsGroup::Voyage) loadInfo();
    });
    refresh();
    showLoadingInPlaceOf(part("Panel_pack"), [this] { loadInfo(); });
    loadInfo();
  }

 private:
  void loadInfo() {
    loadFromServer(*this, "sailing_info", {}, [this](const Value& info) {
      info_ = info;
      hideLoading(part("Panel_pack"));
      showCountdown(part<Label>("Text_time"), info["baseInfo"]["endTime"].toInt(), {},
                    [](int64_t secondsLeft) { return "剩余时间：" + durationText(secondsLeft); });
      refresh();
    });
  }

  // The tab's index selects both the pack here and the dragon in kDragons, so the server's list
  // must have the same order as that table.
  const Value& pack() const { return info_["shopInfo"][chosenTabIndex_]; }

  void refresh() {
    Value tokenIds = Value::list(), tabNames = Value::list();
    for (const Dragon& dragon : kDragons) {
      tokenIds.push(dragon.tokenId);
      tabNames.push(dragon.packName);
    }
    tabNames.push("信物奖盘");
    fillPanel(
        "Panel_tokens", "Panel_token", tokenIds,
        [](const Row& row, const Value& tokenId) {
          showItemIcon(row.part<Sprite>("Image_icon"), int(tokenId.toInt()));
          bindCount(row.part<Label>("Text_count"), int(tokenId.toInt()),
                    [](int64_t count) { return "x" + amountText(count); });
        },
        8);
    fillList("ListView_tabs", "Panel_tab", tabNames, [this](const Row& row, const Value& name) {
      row.setText("Button_tab", name);
      row.setEnabled("Button_tab", row.index != chosenTabIndex_);
      const auto hasItems = [](const Value& tier) { return !tier["growId"].empty(); };
      // Marks a pack's tab if at least one of its tiers has items, whatever the player's own level
      // is.
      row.setShown("Panel_member",
                   std::ranges::any_of(info_["shopInfo"][row.index]["vipInfo"], hasItems));
      row.click("Button_tab", [this, index = row.index] {
        // A refresh in the middle of the animation would redraw the wheel that is still turning.
        if (warnIfAnimating(heldBackPrizes_)) return;
        chosenTabIndex_ = index;
        refresh();
      });
    });
    const bool isPackTab = chosenTabIndex_ < kWheelTab;
    // On a pack tab this dragon's pack may be absent; on the last tab there may be no wheels at
    // all.
    const bool isEmpty = isPackTab ? !pack() : info_["lotteryInfo"].empty();
    setShown("Panel_pack", isPackTab && !isEmpty);
    setShown("Panel_lottery", !isPackTab && !isEmpty);
    // Before the first reply info_ is null, and the panels are just hidden without this text.
    setShown("Text_none", isEmpty && !info_.isNull());
    isPackTab ? showPack() : showWheel();
    showExchangeOffers();
  }

  void showPack() {
    const int vipLevel = data().player.getMemberInfo().level;
    const Value& tier = tierFor(pack(), vipLevel);
    // tierFor may return a higher tier than the player's own; its items are then shown as a
    // preview.
    const bool isTierLocked = !includesLevel(tier, vipLevel);
    Value items = itemsOf(pack());
    const size_t packItemCount = items.size();
    for (const Value& extraItem : itemsOf(tier)) items.push(extraItem);
    fillPanel("Panel_awards", "Panel_item", items, [&](const Row& row, const Value& item) {
      showItem(row, item);
      // The pack's own items come first and keep their colours. With 3 of them and 2 extra ones in
      // a locked tier, rows 3 and 4 turn grey.
      row.node.setGrey(isTierLocked && row.index >= packItemCount);
    });
    setText("Text_pack", kDragons[chosenTabIndex_].packName);
    showItemIcon(part<Sprite>("Image_dragon"), kDragons[chosenTabIndex_].tokenId);
    setText("Text_vip", tier ? textf("-会员%d激活-", int(tier["minVip"].toInt())) : "");
    setShown("Button_super", bool(tier));
    showLimitAndBuyButton(*this, pack());
  }

  void showWheel() {
    const Value &wheels = info_["lotteryInfo"], &wheel = wheels[chosenWheelIndex_];
    for (size_t sector = 0; sector < 4; ++sector) {
      const Value& item = wheel["items"][sector];
      const std::string sectorDigit = std::to_string(sector + 1);
      showItem(Row(part("Panel_sector" + sectorDigit), sector),
               {{"growId", item["growId"][0]}, {"value", item["value"][0]}});
      // wonPrizeId_ is null until a wheel has stopped, and then no sector is marked. It is kept
      // when another wheel is chosen, so the comparison with the item's id decides whether the
      // mark belongs here.
      setShown("Image_drawn" + sectorDigit, wonPrizeId_ && item["itemId"] == wonPrizeId_);
    }
    fillPanel(
        "Panel_discs", "Panel_disc", wheels,
        [this](const Row& row, const Value& listedWheel) {
          row.setText("Button_disc", wheelNameOf(listedWheel));
          row.setEnabled("Button_disc", row.index != chosenWheelIndex_);
          row.click("Button_disc", [this, index = row.index] {
            if (warnIfAnimating(heldBackPrizes_)) return;
            chosenWheelIndex_ = index;
            refresh();
          });
        },
        6);
    setPrice(part<Button>("Button_lottery"), int(wheel["consumeGrowId"][0].toInt()),
             wheel["consumeValue"][0].toInt());
  }

  void drawPrize() {
    if (warnIfAnimating(heldBackPrizes_)) return;
    const Value& wheel = info_["lotteryInfo"][chosenWheelIndex_];
    // The server counts wheels from 1, so index 0 is sent as group 1.
    askForDraw(*this,
               {.request = "sailing_lottery_award",
                .requestFields = {{"times", 1}, {"group", chosenWheelIndex_ + 1}},
                .price = itemsOf(wheel["consumeGrowId"], wheel["consumeValue"])},
               [this](const Value& reply, const HeldBackPrizes& heldBackPrizes) {
                 animateDraw(reply, heldBackPrizes);
               });
  }

  void animateDraw(const Value& reply, const HeldBackPrizes& heldBackPrizes) {
    heldBackPrizes_ = heldBackPrizes;
    // Removes the mark of the previous draw. The loop below hides the images directly, because no
    // refresh takes place before the wheel turns.
    wonPrizeId_ = {};
    for (int sectorNumber = 1; sectorNumber <= 4; ++sectorNumber)
      setShown("Image_drawn" + std::to_string(sectorNumber), false);
    // Turns ids that count from 1 into sectors 0 to 3, four ids to a wheel: 1 gives 0, 4 gives 3,
    // and 5 gives 0 again. Adding 3 has the effect of subtracting 1 without a negative remainder
    // for id 0.
    const int sector = int((reply["itemIds"][0].toInt() + 3) % 4);
    Node& wheelNode = part("Image_truntable");
    // Each sector takes up 90 degrees and 45 is half of that: sector 0 ends at -45 and sector 2 at
    // -225.
    turnWheel(wheelNode, -45 - 90 * float(sector),
              [this, &wheelNode, sector, id = reply["itemIds"][0]] {
                // Set only when the wheel has stopped, so that a redraw during the turn can't mark
                // the prize early.
                wonPrizeId_ = id;
                part("Image_drawn" + std::to_string(sector + 1)).runAction(blink(2, 10));
                // Leaves time for the blinking before the hold ends and the new data redraws the
                // tab.
                wheelNode.performWithDelay(
                    [this] {
                      heldBackPrizes_ = {};
                      loadInfo();
                    },
                    2);
              });
  }

  void showExchangeOffers() {
    setShown("Image_treasure", info_["exchangeInfo"].size() == 1);
    fillList("ListView_exchange", "Panel_exchange", info_["exchangeInfo"],
             [this](const Row& row, const Value& offer) {
               const Value costs = itemsOf(offer["consumeGrowId"], offer["consumeValue"]);
               const int64_t limit = offer["limitTimes"].toInt(),
                             exchangeCount = offer["exchangeTimes"].toInt();
               // Every cost has to be covered by the player's stock. An offer without costs counts
               // as payable.
               const bool canPay = std::ranges::all_of(costs, [](const Value& cost) {
                 return data().player.count(int(cost["growId"].toInt())) >= cost["value"].toInt();
               });
               row.fillPanel("Panel_costs", "Panel_cost", costs, showItem, 0);
               row.fillPanel("Panel_won", "Panel_item",
                             itemsOf(offer["awardGrowId"], offer["awardValue"]), showItem, 0);
               row.setText("Text_times",
                           limit > 0 ? "限兑" + progressText(exchangeCount, limit) : "");
               // A limit of 0 means no limit, so such an offer is never used up. With a limit of
               // 3, the third exchange uses it up.
               const bool isUsedUp = limit > 0 && exchangeCount >= limit;
               // Used up is tested first, so an exhausted offer shows as done even if the player
               // could pay. The handler holds its own copy of the offer, because loadInfo may
               // replace info_ before the tap.
               setClaimButton(row.part<Button>("Button_change"),
                              isUsedUp ? AwardState::Claimed
                              : canPay ? AwardState::Claimable
                                       : AwardState::NotReached,
                              [this, offer, limit] {
                                // Offers with a limit are exchanged at once; those without one ask
                                // for confirmation first.
                                if (limit > 0) return exchange(offer["itemId"]);
                                newDialog(*this, "是否消耗所有的活动道具进行奖励兑换",
                                          [this, id = offer["itemId"]] { exchange(id); });
                              },
                              {"兑换", "兑换", "已兑换"});
             });
  }

  void exchange(const Value& offerId) {
    // Loads everything again after success, which updates the number of exchanges and the state of
    // the buttons.
    claim(*this, "sailing_exchange_award", {{"itemId", offerId}, {"times", 1}},
          [this](const Value&) { loadInfo(); });
  }

  Value info_, wonPrizeId_;  // wonPrizeId_: of the sector where the wheel has stopped
  // Both survive a reload, so the player stays on the same tab and wheel after a purchase or a
  // draw.
  size_t chosenTabIndex_ = 0, chosenWheelIndex_ = 0;
  HeldBackPrizes heldBackPrizes_;
};

// Lists the VIP tiers of one pack, which SeekDrogan passes as the tiers argument when the player
// taps Button_super. Tiers without items are left out first, so the list and the test for a single
// row count only what is shown.
class SeekDroganVipLayer : public ViewBase {
 public:
  SeekDroganVipLayer() : ViewBase("hall2/res/seekDragon/SeekDroganVipLayer.csb") {}

 protected:
  void onCreate() override {
    closeOnMaskTap();
    Value tiers = Value::list();
    for (const Value& tier : arguments()["tiers"])
      if (!tier["growId"].empty()) tiers.push(tier);
    setShown("Image_treasure", tiers.size() == 1);
    fillList("ListView", "Panel_tier", tiers, [](const Row& row, const Value& tier) {
      const std::string minLevel = tier["minVip"].toText(), maxLevel = tier["maxVip"].toText();
      // A tier for a single level shows one number, as in 会员4; otherwise the range is shown, as in
      // 会员4~6.
      row.setText("Text_vip", "会员" + minLevel + (minLevel == maxLevel ? "" : "~" + maxLevel));
      row.fillPanel("Panel_items", "Panel_item", itemsOf(tier), showItem);
    });
  }
};

}  // namespace

REGISTER_VIEW(SeekDrogan);
REGISTER_VIEW(SeekDroganVipLayer);
