// A page where the player breaks up dragon horns or joins two kinds of them, up to ten times in one
// step. After a number of times, a gold warhead is guaranteed.
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/zones/ZoneWindow.h"

namespace {

constexpr const char* kOptionsRequest = "color_extract_info";

const bool handlers = Room::addHandlers({
    storeReply(kOptionsRequest),
    {"color_extract",
     [](Room&, const Value& reply) {
       Value info = data().zones.get(kOptionsRequest);
       if (resultCode(reply) != 0 || info.isNull() || !reply.has("protectTimes")) return;
       info.set("protectTimes", reply["protectTimes"]);
       data().zones.set(kOptionsRequest, info);
     }},
});

Value priceOf(const Value& option, int times) {
  Value price = Value::list();
  for (const Value& item : itemsOf(option["growIds"], option["values"]))
    price.push({{"growId", item["growId"]}, {"value", item["value"].toInt() * times}});
  return price;
}

// Whether the player can join two kinds of horns once: for the red dot of the tab.
bool canJoin() {
  const Value& options = data().zones.get(kOptionsRequest)["colorExtractInfos"];
  return std::ranges::any_of(options, [](const Value& option) {
    return option["growIds"].size() > 1 && canAfford(priceOf(option, 1));
  });
}

class Horns : public ZonePage {
 public:
  Horns() : ZonePage("kelpora/res/zones/Horns.csb", kOptionsRequest) {}

 private:
  int times() const {
    constexpr int kTimes[] = {1, 3, 10};
    return kTimes[choice().toInt()];
  }

  void build() override {
    setTabs(
        {"Button_times1", "Button_times3", "Button_times10"},
        [this](size_t tab) {
          choice() = int64_t(tab);
          refresh();
        },
        choice().toInt());
  }

  void show() override {
    showCounts(*this, "Panel_counts", "Panel_count",
               {Grow::BenLei_Horn, Grow::LieYan_Horn, Grow::COLOR_CROWN_ID, Grow::COLOR_SPIDER_ID,
                Grow::COLOR_HEART_ID, Grow::COLOR_DIAMOND_ID, Grow::COLOR_CLUB_ID},
               4);
    fillPanel(
        "Panel_options", "Panel_option", info()["colorExtractInfos"],
        [this](Row row, const Value& option) { showOption(row, option); }, 16);
    const int64_t untilGuaranteed = info()["protectTimes"].toInt();
    setText("Text_tipWord", untilGuaranteed < 1 ? ""
                            : untilGuaranteed == 1
                                ? "本次必出黄金弹头"
                                : "还有" + std::to_string(untilGuaranteed - 1) + "次必出黄金弹头");
  }

  void showOption(const Row& row, const Value& option) {
    const Value price = priceOf(option, times());
    const bool isJoining = price.size() > 1;
    row.setText("Text_name",
                isJoining ? "双角合成" : itemName(int(price[0]["growId"].toInt())) + "分解");
    row.fillPanel("Panel_items", "Panel_item", price, [this](Row cell, const Value& item) {
      showItem(cell, item);
      showPrice(cell, "Text_count", "x" + amountText(item["value"].toInt()), Value::list({item}));
    });
    row.setText("But_fenJie", isJoining ? "合成" : "分解");
    row.setEnabled("But_fenJie", canAfford(price));
    row.click("But_fenJie", SoundCue::Open, [this, option, price] {
      trade({.request = "color_extract",
             .record = {{"itemId", option["itemId"]}, {"times", times()}},
             .price = price,
             .tooFew = "您的材料不足！"});
    });
  }
};
const bool horns = addZonePage<Horns>("ColorExchange", {2, "号角提取", canJoin});

}  // namespace
