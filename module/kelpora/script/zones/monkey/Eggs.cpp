// The player smashes dragon eggs, which costs monkey coins, and makes a golden cudgel from red
// dragon balls. The button on the room's panel smashes one egg.
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/animations/Winnings.h"
#include "module/kelpora/script/coins/Coins.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/ZoneLists.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/zones/ZonePanel.h"
#include "module/kelpora/script/zones/ZoneTreasures.h"
#include "module/kelpora/script/zones/ZoneWindow.h"
#include "module/kelpora/script/zones/monkey/Palace.h"

namespace {

constexpr const char *kCounterRequest = "monkey_coin_compound_info",
                     *kHistoryRequest = "monkey_coin_compound_history", *kShowName = "EggShow";

Value eggPrice(int64_t eggs) {
  constexpr int64_t kCoinsPerEgg = 2'000'000;
  return priceIn(Grow::MONKEY_COIN_ID, kCoinsPerEgg * eggs);
}
Value cudgelPrice() {
  constexpr int kBallsPerCudgel = 6;
  return priceIn(Grow::DRAGON_BALL_RED_ID, kBallsPerCudgel);
}

// --- Server messages ---

// The eggs break in the middle of the room, a list shows what was in them, and the items fly to the
// player.
class EggShow : public Node {
 public:
  EggShow(Room& room, SeatRecord& ownSeat, const Value& items) : winnings_(room, ownSeat, items) {
    constexpr Vec2 kMiddle{640, 360};
    showEffect("dragonEgg", *this, kMiddle, [this] {
      winnings_.items.empty()
          ? dropItems()
          : hall().show_RewardList(winnings_.takeItems(), this, [this] { dropItems(); });
    });
  }

 private:
  void dropItems() {
    constexpr Vec2 kRowMiddle{640, 230};
    winnings_.flyToWinner(kRowMiddle);
    removeFromParent();
  }

  Winnings winnings_;
};

const bool handlers = Room::addHandlers({
    storeReply(kCounterRequest),
    storeReply(kHistoryRequest),
    {"monkey_coin_compound",
     [](Room& room, SeatRecord& seat, const Value& reply) {
       if (!seat.isSelf) return;
       seat.setItem(Grow::MONKEY_COIN_ID, reply["monkeyCoin"].toInt());
       const Value items = itemsOf(reply["goodsId"], reply["goodsCnt"]);
       room.part<Coins>()->addChild(make<EggShow>(room, seat, items), 0, kShowName);
     }},
    {"golden_cudgel_compound",
     [](Room& room, const Value& reply) {
       SeatRecord* ownSeat = room.ownSeat();
       if (!ownSeat) return;
       ownSeat->setItem(Grow::GOLDEN_CUDGEL_ID, reply["goldenCudgel"].toInt());
       ownSeat->setItem(Grow::DRAGON_BALL_RED_ID, reply["dragonBallRed"].toInt());
       hall().show_RewardList(Value::list({{{"growId", Grow::GOLDEN_CUDGEL_ID}, {"value", 1}}}));
     }},
});

// --- Smashing ---

// Whether the animation of the last eggs is still running. During it, the panel ignores taps.
bool isSmashing() {
  Room* room = Room::current();
  return room && room->part<Coins>()->findChild(kShowName);
}

bool smash(int64_t eggs) {
  Room* room = Room::current();
  if (!room) return false;
  const bool canPay = canAfford(eggPrice(eggs));
  canPay ? ask(*room, "monkey_coin_compound", {{"dragonEgg", eggs}}) : newTip("您的猴币不足哦！");
  return canPay;
}

const bool panel = addZonePanel(
    "Node_monkeyKing",
    {.items = {Grow::MONKEY_COIN_ID},
     .glows =
         [] { return canSmashOrForge() || canFightSea() || canOpenTreasures("popupDragonPalace"); },
     .ignoresTaps = isSmashing,
     .button = {.text = "砸龙蛋",
                .isReady = [] { return canAfford(eggPrice(1)); },
                .act = [](Room&) { smash(1); }}});

// --- The page ---

class Eggs : public ZonePage {
 public:
  Eggs() : ZonePage("kelpora/res/zones/monkey/Eggs.csb") {}

 private:
  static const Value& info() { return data().zones.get(kCounterRequest); }
  int64_t eggs() const { return choice().toInt() == 0 ? 1 : 5; }

  void build() override {
    for (const char* request : {kCounterRequest, kHistoryRequest}) load(*this, request);
    fillPanel("Panel_awards", "Panel_award", tables().zoneLists.rewards("DragonEggReward"),
              showItem, 4);
    setTabs(
        {"Button_egg1", "Button_egg5"},
        [this](size_t tab) {
          choice() = int64_t(tab);
          refresh();
        },
        choice().toInt());
    click("But_zaLongDan", SoundCue::Open, [this] {
      if (smash(eggs())) window().removeSelf();
    });
    click("But_heCheng", SoundCue::Open, [this] {
      trade({.request = "golden_cudgel_compound",
             .price = cudgelPrice(),
             .tooFew = "您的红龙珠不足哦！"});
    });
  }

  void show() override {
    showCounts(*this, "Panel_coins", "Panel_count", {Grow::MONKEY_COIN_ID});
    showCounts(*this, "Panel_balls", "Panel_count", {Grow::DRAGON_BALL_RED_ID});
    showOffer("Text_cost", "Skeleton_smash", eggPrice(eggs()));
    showOffer("Text_balls", "Skeleton_forge", cudgelPrice());
    setText("Text_zaTip", ballText());
    showHistory();
  }

  void showOffer(std::string_view label, std::string_view glow, const Value& price) {
    const int id = int(price[0]["growId"].toInt());
    showPrice(
        *this, label,
        "消耗" + itemName(id) + "：" + amountText(price[0]["value"].toInt(), kNoDecimalsStyle),
        price);
    setShown(glow, canAfford(price));
  }

  std::string ballText() const {
    if (!info().has("extraAwardTimes") || !info().has("monkeyCoinUseTimes")) return "";
    const int64_t remaining =
        info()["extraAwardTimes"].toInt() - info()["monkeyCoinUseTimes"].toInt();
    return remaining == 1
               ? "本次额外获得红龙珠"
               : "再砸" + std::to_string(std::max<int64_t>(remaining, 0)) + "次额外获得红龙珠";
  }

  // What other players have won, newest first.
  void showHistory() {
    const Value& history = data().zones.get(kHistoryRequest)["history"];
    std::vector<Value> finds(history.begin(), history.end());
    std::erase_if(finds, [](const Value& find) {
      return !find.has("id") || !find.has("nick") || !find.has("exchangeGoods");
    });
    std::ranges::stable_sort(finds, std::greater(),
                             [](const Value& find) { return find["id"].toInt(); });
    fillList("ListView_history", "Text_find", finds, [](Row row, const Value& find) {
      constexpr float kFontSize = 18;
      constexpr RichText::Style kPlainStyle{{255, 255, 255}, kFontSize},
          kFoundStyle{{255, 233, 168}, kFontSize};
      auto& text = dynamic_cast<RichText&>(row.node);
      text.fill([&] {
        text.clear();
        text.addText("恭喜", kPlainStyle);
        text.addText(find[ChannelData::isNickShow() ? "nick" : "playerId"].toText(), kFoundStyle);
        text.addText("在砸龙蛋中获得", kPlainStyle);
        text.addText(goodsText(find["exchangeGoods"].toText()), kFoundStyle);
      });
    });
  }

  static std::string goodsText(const std::string& goods) {
    std::string text;
    for (const Value& item : mergeItems(awardItems(goods))) {
      const int id = int(item["growId"].toInt());
      if (itemName(id).empty()) continue;
      text += (text.empty() ? "" : "，") + itemText(id, item["value"].toInt(), kNoDecimalsStyle);
    }
    return text;
  }
};
const bool eggs = addZonePage<Eggs>("popupDragonPalace", {2, "砸龙蛋", canSmashOrForge});

}  // namespace

bool canSmashOrForge() { return canAfford(eggPrice(1)) || canAfford(cudgelPrice()); }
