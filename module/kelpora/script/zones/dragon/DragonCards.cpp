// The dragon's zone: the handlers for its replies, its panel, and the exchange of colour cards for
// props and warheads, one row or all of them in one step.
#include "module/game/def/Grow.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/ZoneLists.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/zones/ZonePanel.h"
#include "module/kelpora/script/zones/ZoneWindow.h"
#include "module/kelpora/script/zones/dragon/Dragon.h"

namespace {

const std::vector<int> kCardIds{Grow::COLOR_CROWN_ID, Grow::COLOR_SPIDER_ID, Grow::COLOR_HEART_ID,
                                Grow::COLOR_DIAMOND_ID, Grow::COLOR_CLUB_ID};

const bool areHandlersAdded = Room::addHandlers({
    storeItemTotals("color_exchange", "colorId", "colorNum"),  // the cards that are left
    storeItemTotals("dragon_score_info"),
    storeReply("dragon_score_info"),
});

bool canExchange() {
  return std::ranges::any_of(tables().zoneLists.colorExchanges, &ColorExchange::isAffordable);
}

class Cards : public ZonePage {
 public:
  Cards() : ZonePage("kelpora/res/zones/Cards.csb") {}

 private:
  void build() override {
    // The popup asks the player to confirm that he exchanges all cards.
    click("But_allExhange", SoundCue::Open, [] {
      if (!canExchange()) return newTip("暂无可兑换花色");
      showPopup("Message", {{"index", 4}});
    });
  }

  // The server decides how much score an exchange gives.
  static void showReward(const Row& cell, const Value& item) {
    showItem(cell, item);
    if (item["growId"] == Grow::Dragon_Integral) cell.setText("Text_count", "");
  }

  void show() override {
    showOwnedCounts(*this, "Panel_counts", "Panel_count", kCardIds, 40);
    part<Button>("But_allExhange").setBright(canExchange());
    Value offers = Value::list();
    for (const ColorExchange& exchange : tables().zoneLists.colorExchanges)
      offers.push(
          {{"typeId", exchange.typeId}, {"cards", exchange.cards}, {"reward", exchange.reward}});
    fillList("ListView_rows", "Panel_row", offers, [this](Row row, const Value& offer) {
      row.fillPanel("Panel_cost", "Panel_item", offer["cards"], showItem, 4);
      row.fillPanel("Panel_items", "Panel_item", offer["reward"], showReward, 4);
      row.setEnabled("But_change", canAfford(offer["cards"]));
      row.click("But_change", SoundCue::Open, [this, offer] {
        trade({.request = "color_exchange",
               .requestFields = {{"type", 2}, {"color", offer["typeId"]}},
               .price = offer["cards"],
               .tooFewText = "花色数量不足，请赶紧去捕鱼吧"});
      });
    });
  }
};
const bool isPageAdded = addZonePage<Cards>(
    "ColorExchange",
    {.order = 1, .title = "花色兑换", .checkRedDot = canExchange, .guideStep = 302});

const bool isPanelAdded = addZonePanel("Node_reward", {.itemIds = kCardIds, .isGlowing = [] {
                                                         return canExchange() || canTurnWheel();
                                                       }});

}  // namespace
