// The shop of the sea monster's cave. The goods change every day, or immediately if the player pays
// scales. Some are locked until he has caught a number of sea monsters that day.
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/zones/ZoneWindow.h"

namespace {

constexpr const char *kStoreRequest = "fish_card_store_info", *kBuyRequest = "fish_card_store_buy";

// The fields of a plain load, used by the page itself and by requestStore(). Only the renewal
// button sends refresh as true.
const Value kRequestRecord{{"refresh", false}};
void requestStore() { cmd(kStoreRequest, kRequestRecord); }

const bool handlers = Room::addHandlers({
    storeReply(kStoreRequest),
    storeItemTotals(kStoreRequest, "residueGrowId", "residueValue"),
    storeItemTotals(kBuyRequest, "residueGrowId", "residueValue"),
    {kBuyRequest,
     [](Room&, const Value& reply) {
       // This result means that the list on the screen is no longer valid: it is requested again,
       // and the check for 0 below stops the rest of the handler.
       constexpr int kExpiredResult = 4;
       if (resultCode(reply) == kExpiredResult) requestStore();
       if (resultCode(reply) != 0) return;
       // A successful purchase is entered into the kept list: the entry with the same shopId gets
       // isBuy, and set() puts the list back. If no list has been kept yet, the handler ends here.
       Value store = data().zones.get(kStoreRequest);
       if (!store) return;
       Value& goods = store.at("storeShopInfos");
       for (size_t i = 0; i < goods.size(); ++i)
         if (goods[i]["shopId"] == reply["storeShopInfos"]["shopId"])
           goods.at(i).set("isBuy", true);
       data().zones.set(kStoreRequest, store);
       // Purchases may change what the card page displays, and its data comes from this request.
       cmd("fish_card_info");
     }},
});

// Draws the goods from the kept reply, which arrives from a plain load, a paid renewal or the
// purchase handler above. All three end in the same record, so show() needn't know which one it
// was.
class Store : public ZonePage {
 public:
  Store() : ZonePage("kelpora/res/zones/demon/Store.csb", kStoreRequest, kRequestRecord) {}

 private:
  void build() override {
    // A caught sea monster increases the score and may unlock something, so the list is requested
    // again. Use cmd() for this: its reply must not be taken for the reply to a paid renewal.
    data().player.changed.connect(this, [](int growId) {
      // Other items change often and don't affect the locks, so only the score causes a request.
      if (growId == Grow::Demon_Integral) requestStore();
    });
    click("Button_help", SoundCue::Open, [] { showZoneRules("DemonStoreRule"); });
    // Goes through trade() because it costs scales; the price is read at the press, from the reply
    // that is current then.
    click("Button_reflash", SoundCue::Open, [this] {
      trade({.request = kStoreRequest,
             .record = {{"refresh", true}},
             .price = renewalPrice(),
             .tooFew = "道具不足"});
    });
  }

  Value renewalPrice() const {
    return priceIn(Grow::DemonLin_ID, info()["refreshConsume"].toInt());
  }

  void show() override {
    showCounts(*this, "Panel_scales", "Panel_count", {Grow::DemonLin_ID});
    setText("Text_num", "今日捕获海妖：" + std::to_string(caughtMonsters()) + "只");
    showPrice(*this, "Text_cost", "消耗妖鳞：" + std::to_string(info()["refreshConsume"].toInt()),
              renewalPrice());
    // Sorted as a copy, since the kept reply is also what the purchase handler edits.
    std::vector<Value> goods(info()["storeShopInfos"].begin(), info()["storeShopInfos"].end());
    // Stable, so goods don't change places within their group when the list is shown again: 1, 2,
    // 3 with only 3 special always becomes 3, 1, 2.
    std::ranges::stable_partition(goods,
                                  [](const Value& good) { return good["special"].toBool(); });
    fillGrid("ListView_goods", "Panel_good", goods,
             [this](Row row, const Value& good) { showGood(row, good); });
  }

  // A count for the day, compared with each entry's needKillBoss. A missing field would read as no
  // catches.
  int64_t caughtMonsters() const { return info()["seaDemonDayDead"].toInt(); }

  void showGood(const Row& row, const Value& good) {
    const int64_t neededMonsters = good["needKillBoss"].toInt(), price = good["costNum"].toInt();
    // Buying wins over the lock, so a bought entry shows its mark even if the count is below the
    // needed one. An entry that needs 0 monsters is never locked: no count is below 0.
    const bool isBought = good["isBuy"].toBool(),
               isLocked = !isBought && caughtMonsters() < neededMonsters;
    showItem(row, itemsOf(Value::list({good["growId"]}), Value::list({good["growValue"]}))[0]);
    row.setText("Text_need",
                neededMonsters > 0 ? "捕获海妖" + std::to_string(neededMonsters) + "只" : "");
    row.setShown("Image_flag", good["special"].toBool());
    row.setShown("Image_buy", isBought);
    row.setShown("Button_close", isLocked);
    row.setShown("Button_get", !isBought && !isLocked);
    const int currency = int(good["costId"].toInt());
    setPrice(row.part<Button>("Button_get"), currency, price);
    // Inside the handler `price` is the Value from priceIn(), with currency and amount, and hides
    // the plain number of the same name outside.
    row.click("Button_get", SoundCue::Open,
              [this, id = good["shopId"], price = priceIn(currency, price)] {
                trade({.request = kBuyRequest,
                       .record = {{"shopId", id}},
                       .price = price,
                       .tooFew = "道具不足"});
              });
  }
};
const bool store = addZonePage<Store>("popupSeaMonsterCave", {2, "花牌商店"});

}  // namespace
