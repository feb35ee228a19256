// A page where the player breaks up dragon horns or joins two kinds of them, up to ten times in one
// step. After a number of times, a gold warhead is guaranteed.
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/zones/ZoneWindow.h"

namespace {

// One stored reply, color_extract_info, feeds the whole page: its options become rows, and the tab
// multiplies their prices by 1, 3 or 10. A press sends the option's itemId and the times through
// trade. The reply to color_extract then replaces just protectTimes in the stored record and keeps
// the options. The red dot reads the same record through canJoin.
constexpr const char* kOptionsRequest = "color_extract_info";

const bool areHandlersAdded = Room::addHandlers({
    storeReply(kOptionsRequest),
    {"color_extract",
     [](Room&, const Value& reply) {
       Value info = data().zoneRecords.get(kOptionsRequest);
       // A failed reply, or one that comes before the options are stored, changes nothing, so
       // protectTimes is never stored without them.
       if (resultCode(reply) != 0 || info.isNull() || !reply.has("protectTimes")) return;
       info.set("protectTimes", reply["protectTimes"]);
       data().zoneRecords.set(kOptionsRequest, info);
     }},
});

// Multiplies each amount: 2 and 3 horns at 10 times cost 20 and 30.
Value priceOf(const Value& option, int times) {
  Value price = Value::list();
  for (const Value& item : itemsOf(option["growIds"], option["values"]))
    price.push({{"growId", item["growId"]}, {"value", item["value"].toInt() * times}});
  return price;
}

// Whether the player can join two kinds of horns once: for the red dot of the tab.
bool canJoin() {
  const Value& options = data().zoneRecords.get(kOptionsRequest)["colorExtractInfos"];
  return std::ranges::any_of(options, [](const Value& option) {
    // Options with a single growId break horns up and don't light the dot, even if the player can
    // afford them.
    return option["growIds"].size() > 1 && canAfford(priceOf(option, 1));
  });
}

class Horns : public ZonePage {
 public:
  Horns() : ZonePage("kelpora/res/zones/Horns.csb", kOptionsRequest) {}

 private:
  int chosenTimes() const {
    constexpr int kTimesByTab[] = {1, 3, 10};
    // The choice is a tab's index and must stay within 0 to 2; tab 2 gives 10 times.
    return kTimesByTab[rememberedChoice().toInt()];
  }

  void build() override {
    setTabs(
        {"Button_times1", "Button_times3", "Button_times10"},
        [this](size_t tab) {
          rememberedChoice() = int64_t(tab);
          refresh();
        },
        rememberedChoice().toInt());
  }

  void show() override {
    showOwnedCounts(
        *this, "Panel_counts", "Panel_count",
        {Grow::BenLei_Horn, Grow::LieYan_Horn, Grow::COLOR_CROWN_ID, Grow::COLOR_SPIDER_ID,
         Grow::COLOR_HEART_ID, Grow::COLOR_DIAMOND_ID, Grow::COLOR_CLUB_ID},
        4);
    fillPanel(
        "Panel_options", "Panel_option", storedReply()["colorExtractInfos"],
        [this](Row row, const Value& option) { showOption(row, option); }, 16);
    // The number includes the coming time: 1 announces the warhead for this one, 5 shows 4, and 0
    // or less empties the text.
    const int64_t timesUntilGuaranteed = storedReply()["protectTimes"].toInt();
    setText("Text_tipWord",
            timesUntilGuaranteed < 1 ? ""
            : timesUntilGuaranteed == 1
                ? "本次必出黄金弹头"
                : "还有" + std::to_string(timesUntilGuaranteed - 1) + "次必出黄金弹头");
  }

  void showOption(const Row& row, const Value& option) {
    const Value price = priceOf(option, chosenTimes());
    const bool isJoining = price.size() > 1;
    row.setText("Text_name",
                isJoining ? "双角合成" : itemName(int(price[0]["growId"].toInt())) + "分解");
    row.fillPanel("Panel_items", "Panel_item", price, [this](Row cell, const Value& item) {
      showItem(cell, item);
      showPrice(cell, "Text_count", "x" + amountText(item["value"].toInt()), Value::list({item}));
    });
    row.setText("But_fenJie", isJoining ? "合成" : "分解");
    row.setEnabled("But_fenJie", canAfford(price));
    // The price is fixed when the row is shown, but the times are read at the press. A change of
    // tab must therefore refresh the rows, or the two would differ.
    row.click("But_fenJie", SoundCue::Open, [this, option, price] {
      trade({.request = "color_extract",
             .requestFields = {{"itemId", option["itemId"]}, {"times", chosenTimes()}},
             .price = price,
             .tooFewText = "您的材料不足！"});
    });
  }
};
const bool isPageAdded = addZonePage<Horns>("ColorExchange", {2, "号角提取", canJoin});

}  // namespace
