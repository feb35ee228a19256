// Two packs that can be bought once: for the new year, or discounted.
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

class Gifts : public ActivityPage {
 protected:
  explicit Gifts(const char* request)
      : ActivityPage(
            {.layout = "hall2/res/Activity/Gifts.csb", .request = request, .cachesReply = true}) {}

  // If the record doesn't list the items, those of the shop's table are shown.
  void showPacks(const Value& packs, const char* priceField,
                 const std::function<bool(const Value&)>& isBought) {
    showBanner("Image_banner");
    fillPanel("Panel_packs", "Panel_pack", firstFew(packs, 2), [&](const Row& row, Value pack) {
      const int shopId = int(pack["shopId"].toInt());
      const Value& goods = data().csv.getGameShopByShopId(shopId);
      // The first item is the cannon, permanent (-9). Discounted packs don't list theirs.
      Value items = Value::list();
      if (pack.has("growId"))
        for (const Value& id : firstFew(pack["growId"], 1))
          items.push({{"growId", id}, {"value", -9}});
      row.setText("Text_name", goods["name"], 360);
      row.fillPanel("Panel_items", "Panel_item",
                    items.empty() ? parseAwardItems(goods["prop"].toText()) : items, showItem);
      setBuyButton(row.part<Button>("Button_buy"), shopId, pack[priceField].toInt(), isBought(pack),
                   {"元购买"});
    });
  }
};

struct NewYearGift : Gifts {
  NewYearGift() : Gifts("active_new_year_gift") {}

  void show(const Value& info) override {
    showPacks(info["shopGifts"], "currentPrice",
              [](const Value& pack) { return pack["alreadyBuy"].toBool(); });
  }
};

struct DiscountGift : Gifts {
  DiscountGift() : Gifts("active_discount_gift") {}

  void show(const Value& info) override {
    showPeriod("Text_time", PeriodFormat::YearAtStartOnly, "");
    showPacks(firstFew(info["discountGift"], 2), "price",
              [](const Value& pack) { return pack["state"].toInt() != 0; });
  }
};

}  // namespace

REGISTER_ACTIVITY(8, NewYearGift, "新年礼包");
REGISTER_ACTIVITY(14, DiscountGift, "特惠礼包");
