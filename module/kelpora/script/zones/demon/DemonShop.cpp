// The shop of the sea monster's cave. The goods change every day, or immediately if the player pays
// scales. Some are locked until he has caught a number of sea monsters that day.
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/zones/ZoneWindow.h"

namespace {

constexpr const char *kShopRequest = "fish_card_store_info", *kBuyRequest = "fish_card_store_buy";

// Asks for the current goods without paying. The paid renewal sends the same request with refresh
// set to true, so both replies are stored under one name.
const Value kShopRequestFields{{"refresh", false}};
void requestShop() { cmd(kShopRequest, kShopRequestFields); }

const bool areHandlersAdded = Room::addHandlers({
    storeReply(kShopRequest),
    storeItemTotals(kShopRequest, "residueGrowId", "residueValue"),
    storeItemTotals(kBuyRequest, "residueGrowId", "residueValue"),
    {kBuyRequest,
     [](Room&, const Value& reply) {
       constexpr int kExpiredCode = 4;
       // The offered goods are out of date, so the list is loaded again. The code isn't 0, so the
       // next line ends the handler and nothing is marked as bought.
       if (resultCode(reply) == kExpiredCode) requestShop();
       if (resultCode(reply) != 0) return;
       // Marks the bought goods in the stored list, found by shopId, and writes the list back; the
       // shop itself needs no new request. Without a stored list there is nothing to mark.
       Value shopInfo = data().zoneRecords.get(kShopRequest);
       if (!shopInfo) return;
       Value& goods = shopInfo.at("storeShopInfos");
       for (size_t i = 0; i < goods.size(); ++i)
         if (goods[i]["shopId"] == reply["storeShopInfos"]["shopId"])
           goods.at(i).set("isBuy", true);
       data().zoneRecords.set(kShopRequest, shopInfo);
       // The card page shows the reply to this request, so it is loaded again after a purchase.
       cmd("fish_card_info");
     }},
});

// Shows the stored list of goods and sends two kinds of trade: buying one of them, and renewing
// them all for scales. Locks, marks and prices are derived from the stored reply at each show().
class Shop : public ZonePage {
 public:
  Shop() : ZonePage("kelpora/res/zones/demon/Store.csb", kShopRequest, kShopRequestFields) {}

 private:
  void build() override {
    // A caught sea monster increases the score and may unlock something, so the list is requested
    // again. Use cmd() for this: its reply must not be taken for the reply to a paid renewal.
    data().player.changed.connect(this, [](int growId) {
      if (growId == Grow::Demon_Integral) requestShop();
    });
    click("Button_help", SoundCue::Open, [] { showZoneRules("DemonStoreRule"); });
    click("Button_reflash", SoundCue::Open, [this] {
      trade({.request = kShopRequest,
             .requestFields = {{"refresh", true}},
             .price = renewalPrice(),
             .tooFewText = "道具不足"});
    });
  }

  // Used for the label and for the trade, so the shown price and the checked one come from the
  // same field.
  Value renewalPrice() const {
    return priceIn(Grow::DemonLin_ID, storedReply()["refreshConsume"].toInt());
  }

  void show() override {
    showOwnedCounts(*this, "Panel_scales", "Panel_count", {Grow::DemonLin_ID});
    setText("Text_num", "今日捕获海妖：" + std::to_string(caughtMonsterCount()) + "只");
    showPrice(*this, "Text_cost",
              "消耗妖鳞：" + std::to_string(storedReply()["refreshConsume"].toInt()),
              renewalPrice());
    // A copy, so that the sorting below leaves the stored reply in the server's order.
    std::vector<Value> allGoods(storedReply()["storeShopInfos"].begin(),
                                storedReply()["storeShopInfos"].end());
    // Special goods come first, and both groups keep their order: A, B, C, D with B and D special
    // become B, D, A, C.
    std::ranges::stable_partition(allGoods,
                                  [](const Value& goods) { return goods["special"].toBool(); });
    fillGrid("ListView_goods", "Panel_good", allGoods,
             [this](Row row, const Value& goods) { showShopGoods(row, goods); });
  }

  int64_t caughtMonsterCount() const { return storedReply()["seaDemonDayDead"].toInt(); }

  void showShopGoods(const Row& row, const Value& goods) {
    const int64_t neededMonsterCount = goods["needKillBoss"].toInt(),
                  priceAmount = goods["costNum"].toInt();
    // Exactly one of the bought mark, the lock and the buy button is visible. If 5 monsters are
    // needed and 3 are caught, the goods are locked; at 5 they can be bought. Bought goods never
    // count as locked.
    const bool isBought = goods["isBuy"].toBool(),
               isLocked = !isBought && caughtMonsterCount() < neededMonsterCount;
    // itemsOf() takes lists of ids and amounts, so the single pair is wrapped in two lists and the
    // only item taken out again.
    showItem(row, itemsOf(Value::list({goods["growId"]}), Value::list({goods["growValue"]}))[0]);
    row.setText("Text_need", neededMonsterCount > 0
                                 ? "捕获海妖" + std::to_string(neededMonsterCount) + "只"
                                 : "");
    row.setShown("Image_flag", goods["special"].toBool());
    row.setShown("Image_buy", isBought);
    row.setShown("Button_close", isLocked);
    row.setShown("Button_get", !isBought && !isLocked);
    const int currencyId = int(goods["costId"].toInt());
    setPrice(row.part<Button>("Button_get"), currencyId, priceAmount);
    // The handler keeps its own id and price and doesn't depend on the goods' record after the row
    // is filled.
    row.click("Button_get", SoundCue::Open,
              [this, id = goods["shopId"], price = priceIn(currencyId, priceAmount)] {
                trade({.request = kBuyRequest,
                       .requestFields = {{"shopId", id}},
                       .price = price,
                       .tooFewText = "道具不足"});
              });
  }
};
const bool isPageAdded = addZonePage<Shop>("popupSeaMonsterCave", {2, "花牌商店"});

}  // namespace
