// Exchanges beads of one or two kinds for other items. Some offers are limited for each day.
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/zones/nvwa/Beads.h"

namespace {

// Serves as the name of the request, of its reply and of the stored record, so the three can't
// drift apart.
constexpr const char* kOffersRequest = "nuwa_spirit_exchange_info";

const bool areHandlersAdded = Room::addHandlers({
    storeReply(kOffersRequest),
    {"nuwa_spirit_exchange",
     [](Room&, const Value& reply) {
       Value info = data().zoneRecords.get(kOffersRequest);
       // The reply carries the new count of a single offer. Without a stored count to take over,
       // the record stays as it is.
       if (resultCode(reply) != 0 || !reply.has("useTimes")) return;
       // The count from the server replaces the old one instead of being added to it, so handling
       // the same reply twice does no harm.
       for (size_t i = 0; i < info["infos"].size(); ++i)
         if (info["infos"][i]["itemId"] == reply["itemId"])
           info.at("infos").at(i).set("useTimes", reply["useTimes"]);
       data().zoneRecords.set(kOffersRequest, info);
     }},
});

// Checks what showOffer() reads: one or two kinds of beads as the price, and the presence of the
// other fields. Their values aren't checked here.
bool isValidOffer(const Value& offer) {
  const size_t kindCount = offer["consumeGrowIds"].size();
  return (kindCount == 1 || kindCount == 2) &&
         std::ranges::all_of(std::array{"itemId", "consumeValues", "awardGrowIds", "awardValues",
                                        "limitTimes", "useTimes"},
                             [&](const char* field) { return offer.has(field); });
}

class Exchange : public ZonePage {
 public:
  Exchange() : ZonePage("kelpora/res/zones/nvwa/Exchange.csb", kOffersRequest) {}

 private:
  void show() override {
    showBeads(*this);
    Value offers = Value::list();
    for (const Value& offer : storedReply()["infos"])
      if (isValidOffer(offer)) offers.push(offer);
    fillList("ListView_view", "Panel_duiHuanItem", offers,
             [this](Row row, const Value& offer) { showOffer(row, offer); });
  }

  void showOffer(const Row& row, const Value& offer) {
    constexpr int kNoLimit = -1;
    const Value price = itemsOf(offer["consumeGrowIds"], offer["consumeValues"]);
    const Value &maxTimes = offer["limitTimes"], &usedTimes = offer["useTimes"];
    // A limit of -1 means none, and then the used times don't matter. With a limit of 3, an offer
    // is available after two exchanges but not after the third.
    const bool isLimited = maxTimes != kNoLimit,
               isAvailable = !isLimited || usedTimes.toInt() < maxTimes.toInt(),
               canPay = price.size() == offer["consumeGrowIds"].size() && canAfford(price);
    row.fillPanel("Panel_cost", "Panel_item", price, showItem, 10);
    row.fillPanel("Panel_items", "Panel_item",
                  firstFew(itemsOf(offer["awardGrowIds"], offer["awardValues"]), 4), showItem, 4);
    // An offer without a limit gets an empty text in place of the counter.
    row.setText("Text_tipWord",
                isLimited ? "今日限兑" + usedTimes.toText() + "/" + maxTimes.toText() : "");
    row.setEnabled("Button_dui", canPay && isAvailable);
    // The click comes long after showOffer() has returned, so the id and the price are captured by
    // value.
    row.click("Button_dui", SoundCue::Open, [this, id = offer["itemId"], price] {
      trade({.request = "nuwa_spirit_exchange",
             .requestFields = {{"itemId", id}},
             .price = price,
             .tooFewText = "您的灵珠不足！"});
    });
  }
};
const bool isPageAdded = addZonePage<Exchange>("popupNvWaSecretSea", {5, "灵珠兑换"});

}  // namespace
