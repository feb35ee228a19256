// The player smashes dragon eggs, which costs monkey coins, and makes a golden cudgel from red
// dragon balls. The button on the room's panel smashes one egg.
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/ZoneLists.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/wins/Coins.h"
#include "module/kelpora/script/wins/Winnings.h"
#include "module/kelpora/script/zones/ZonePanel.h"
#include "module/kelpora/script/zones/ZoneTreasures.h"
#include "module/kelpora/script/zones/ZoneWindow.h"
#include "module/kelpora/script/zones/monkey/Palace.h"

namespace {

// Eggs and cudgels take different ways. The panel's button and the page both call smashEggs, which
// asks the server; the reply sets the coins and adds an EggAnimation to Coins. That node plays the
// effect, shows the reward list, lets the items fly and removes itself. While it exists,
// isSmashing finds it by its name and the panel ignores taps. A cudgel goes through trade, and its
// handler sets both counts and shows the list. The page also shows the stored smash info and
// history, which it loads when it is built.
constexpr const char *kSmashInfoRequest = "monkey_coin_compound_info",
                     *kHistoryRequest = "monkey_coin_compound_history",
                     *kEggAnimationNodeName = "EggShow";

Value eggPrice(int64_t eggCount) {
  constexpr int64_t kCoinsPerEgg = 2'000'000;
  // Five eggs cost 10,000,000 coins.
  return priceIn(Grow::MONKEY_COIN_ID, kCoinsPerEgg * eggCount);
}
Value cudgelPrice() {
  constexpr int kBallsPerCudgel = 6;
  return priceIn(Grow::DRAGON_BALL_RED_ID, kBallsPerCudgel);
}

// --- Server messages ---

// The eggs break in the middle of the room, a list shows what was in them, and the items fly to the
// player.
class EggAnimation : public Node {
 public:
  EggAnimation(Room& room, SeatRecord& ownSeat, const Value& items)
      : winnings_(room, ownSeat, items) {
    showEffect("dragonEgg", *this, FieldView::kMiddle, [this] {
      // With nothing won there is no list to close, so the flight step is called directly. It must
      // run in both cases, since it removes the node and so lets the panel take taps again.
      winnings_.items.empty() ? flyItemsToPlayer()
                              : hall().show_RewardList(winnings_.takeItemsForList(), this,
                                                       [this] { flyItemsToPlayer(); });
    });
  }

 private:
  void flyItemsToPlayer() {
    constexpr Vec2 kItemRowMiddle{640, 230};
    // The flight starts before the node is removed, as winnings_ is a member and is destroyed with
    // it.
    winnings_.flyToWinner(kItemRowMiddle);
    removeFromParent();
  }

  Winnings winnings_;
};

const bool areHandlersAdded = Room::addHandlers({
    storeReply(kSmashInfoRequest),
    storeReply(kHistoryRequest),
    {"monkey_coin_compound",
     [](Room& room, SeatRecord& seat, const Value& reply) {
       // A reply for another player's seat changes no coins here and starts no animation.
       if (!seat.isSelf) return;
       // The reply's number replaces the count, so the price isn't subtracted here.
       seat.setItemCount(Grow::MONKEY_COIN_ID, reply["monkeyCoin"].toInt());
       const Value items = itemsOf(reply["goodsId"], reply["goodsCnt"]);
       // A child of Coins, so it is removed with the other animations of wins.
       room.part<Coins>()->addChild(make<EggAnimation>(room, seat, items), 0,
                                    kEggAnimationNodeName);
     }},
    {"golden_cudgel_compound",
     [](Room& room, const Value& reply) {
       SeatRecord* ownSeat = room.ownSeat();
       // Without an own seat there are no counts to set, and the reward list is skipped as well.
       if (!ownSeat) return;
       ownSeat->setItemCount(Grow::GOLDEN_CUDGEL_ID, reply["goldenCudgel"].toInt());
       ownSeat->setItemCount(Grow::DRAGON_BALL_RED_ID, reply["dragonBallRed"].toInt());
       // The list is made here and holds one cudgel; the reply is read only for the two counts.
       hall().show_RewardList(Value::list({{{"growId", Grow::GOLDEN_CUDGEL_ID}, {"value", 1}}}));
     }},
});

// --- Smashing ---

// Whether the animation of the last eggs is still running. During it, the panel ignores taps.
bool isSmashing() {
  Room* room = Room::current();
  // Outside a room this is false. Inside, the name must be the one the handler gave the animation,
  // or taps would no longer be ignored.
  return room && room->part<Coins>()->findChild(kEggAnimationNodeName);
}

bool smashEggs(int64_t eggCount) {
  Room* room = Room::current();
  if (!room) return false;
  // The result tells whether the price could be paid and the request was made, not whether the
  // server accepted it. The page closes its window by it.
  const bool canPay = canAfford(eggPrice(eggCount));
  canPay ? askServer(*room, "monkey_coin_compound", {{"dragonEgg", eggCount}})
         : newTip("您的猴币不足哦！");
  return canPay;
}

const bool isPanelAdded =
    addZonePanel("Node_monkeyKing", {.itemIds = {Grow::MONKEY_COIN_ID},
                                     .isGlowing =
                                         [] {
                                           return canSmashEggOrForgeCudgel() || canPlaySeaCards() ||
                                                  canOpenBestTreasure("popupDragonPalace");
                                         },
                                     .ignoresTaps = isSmashing,
                                     .button = {.text = "砸龙蛋",
                                                .isReady = [] { return canAfford(eggPrice(1)); },
                                                .onClick = [](Room&) { smashEggs(1); }}});

// --- The page ---

class Eggs : public ZonePage {
 public:
  Eggs() : ZonePage("kelpora/res/zones/monkey/Eggs.csb") {}

 private:
  static const Value& smashInfo() { return data().zoneRecords.get(kSmashInfoRequest); }
  // The first tab smashes one egg, the other five.
  int64_t chosenEggCount() const { return rememberedChoice().toInt() == 0 ? 1 : 5; }

  void build() override {
    // The page needs two replies, so it loads them here, where other pages name one request in the
    // constructor.
    for (const char* request : {kSmashInfoRequest, kHistoryRequest}) loadFromServer(*this, request);
    // These awards come from a table and not from a reply, so they are filled once here and not in
    // show.
    fillPanel("Panel_awards", "Panel_award", tables().zoneLists.rewards("DragonEggReward"),
              showItem, 4);
    setTabs(
        {"Button_egg1", "Button_egg5"},
        [this](size_t tab) {
          rememberedChoice() = int64_t(tab);
          refresh();
        },
        rememberedChoice().toInt());
    click("But_zaLongDan", SoundCue::Open, [this] {
      // The animation plays in the room, so the window makes way for it. With too few coins it
      // stays open.
      if (smashEggs(chosenEggCount())) window().removeSelf();
    });
    click("But_heCheng", SoundCue::Open, [this] {
      trade({.request = "golden_cudgel_compound",
             .price = cudgelPrice(),
             .tooFewText = "您的红龙珠不足哦！"});
    });
  }

  void show() override {
    showOwnedCounts(*this, "Panel_coins", "Panel_count", {Grow::MONKEY_COIN_ID});
    showOwnedCounts(*this, "Panel_balls", "Panel_count", {Grow::DRAGON_BALL_RED_ID});
    showCost("Text_cost", "Skeleton_smash", eggPrice(chosenEggCount()));
    showCost("Text_balls", "Skeleton_forge", cudgelPrice());
    setText("Text_zaTip", extraBallText());
    showHistory();
  }

  void showCost(std::string_view label, std::string_view glow, const Value& price) {
    // The label names the first item of the price, so a price given here must have one; both
    // callers pass a price of one kind.
    const int id = int(price[0]["growId"].toInt());
    showPrice(*this, label,
              "消耗" + itemName(id) + "：" +
                  amountText(price[0]["value"].toInt(), kNoDecimalsAmountStyle),
              price);
    setShown(glow, canAfford(price));
  }

  std::string extraBallText() const {
    // The difference needs both numbers, so the tip stays empty until the stored reply has them.
    if (!smashInfo().has("extraAwardTimes") || !smashInfo().has("monkeyCoinUseTimes")) return "";
    // With 10 needed and 9 used, 1 is left and the tip promises the ball for this smash. With 7
    // used it says 3 more, and with 12 used it says 0 instead of -2.
    const int64_t smashesLeft =
        smashInfo()["extraAwardTimes"].toInt() - smashInfo()["monkeyCoinUseTimes"].toInt();
    return smashesLeft == 1
               ? "本次额外获得红龙珠"
               : "再砸" + std::to_string(std::max<int64_t>(smashesLeft, 0)) + "次额外获得红龙珠";
  }

  // What other players have won, newest first.
  void showHistory() {
    const Value& history = data().zoneRecords.get(kHistoryRequest)["history"];
    std::vector<Value> entries(history.begin(), history.end());
    // Incomplete entries go first, because the sort reads the id and the row reads the rest.
    std::erase_if(entries, [](const Value& entry) {
      return !entry.has("id") || !entry.has("nick") || !entry.has("exchangeGoods");
    });
    // The highest id comes first, and entries with equal ids keep the order of the reply.
    std::ranges::stable_sort(entries, std::greater(),
                             [](const Value& entry) { return entry["id"].toInt(); });
    fillList("ListView_history", "Text_find", entries, [](Row row, const Value& entry) {
      constexpr float kFontSize = 18;
      constexpr RichText::Style kPlainStyle{{255, 255, 255}, kFontSize},
          kHighlightStyle{{255, 233, 168}, kFontSize};
      // The cast to a reference throws if the row's node isn't a RichText, so the template
      // Text_find must be one.
      auto& text = dynamic_cast<RichText&>(row.node);
      text.addInOneStep([&] {
        text.clear();
        text.addText("恭喜", kPlainStyle);
        // If nicknames aren't to be shown, the playerId takes their place. The entry still needs a
        // nick to pass the filter above.
        text.addText(entry[ChannelData::isNickShow() ? "nick" : "playerId"].toText(),
                     kHighlightStyle);
        text.addText("在砸龙蛋中获得", kPlainStyle);
        text.addText(goodsText(entry["exchangeGoods"].toText()), kHighlightStyle);
      });
    });
  }

  static std::string goodsText(const std::string& goods) {
    std::string text;
    for (const Value& item : mergeItems(parseAwardItems(goods))) {
      const int id = int(item["growId"].toInt());
      // Items without a name are left out. The comma depends on the text so far, not on the
      // position, so skipping the first item leaves no comma in front.
      if (itemName(id).empty()) continue;
      text +=
          (text.empty() ? "" : "，") + itemText(id, item["value"].toInt(), kNoDecimalsAmountStyle);
    }
    return text;
  }
};
const bool isPageAdded =
    addZonePage<Eggs>("popupDragonPalace", {2, "砸龙蛋", canSmashEggOrForgeCudgel});

}  // namespace

// The price of one egg is enough, whatever tab is chosen: 2,000,000 coins light the dot even if
// the page is set to five.
bool canSmashEggOrForgeCudgel() { return canAfford(eggPrice(1)) || canAfford(cudgelPrice()); }
