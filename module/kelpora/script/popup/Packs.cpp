// Packs that are sold for money while an offer lasts, a row each: what they are made of, and what
// the record of the server calls it.
#include "engine/draw/Label.h"
#include "engine/ui/Button.h"
#include "module/hall2/script/component/Buttons.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/hud/Offers.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/public/script/component/Countdown.h"
#include "module/public/script/utils/Items.h"

namespace {

struct Pack {
  Value items;
  int shopId = 0;
  int64_t price = 0, before = 0;  // fen
  int64_t ends = 0;               // server ms; 0: not by the clock
  bool isBought = false;
};

struct PackRow {
  const char* title;
  Pack (*read)(const Value& record);
  bool closesAtEnd = false;
};

class PackView : public OfferPopup {
 public:
  explicit PackView(const PackRow& row) : OfferPopup("kelpora/res/popup/Offer.csb"), row_(row) {}

  void sell(const Value& record) override {
    setText("Text_title", row_.title);
    const Pack pack = row_.read(record);
    fillPanel("Panel_items", "Panel_item", pack.items, showItem);
    setText("Text_before", pack.before ? "原价" + yuanText(pack.before) : "");
    setShown("Button_buy", pack.shopId != 0);
    if (pack.shopId)
      buyButton(part<Button>("Button_buy"), pack.shopId, pack.price, pack.isBought, {"元购买"});
    auto& clock = part<Label>("Text_time");
    stopCountdown(clock);
    if (pack.ends)
      countdown(
          clock, pack.ends, [this, &clock] { end(clock); },
          [](int64_t left) { return "剩余时间：" + timeText(left, TimeStyle::ShortClock); });
  }

 private:
  void end(Label& clock) {
    if (row_.closesAtEnd) return removeSelf();
    clock.setText("剩余时间：已结束");
  }

  const PackRow row_;
};

bool addPack(std::string_view key, const PackRow& row) {
  return addPopup(key, [row] { return Ref<ViewBase>(make<PackView>(row)); });
}

const bool power = addPack("luckgifts", {"鸿运礼包", [](const Value& offer) {
                                           return Pack{.items = itemsOf(offer),
                                                       .shopId = int(offer["shopId"].toInt()),
                                                       .price = offer["price"].toInt(),
                                                       .ends = offer["endTime"].toInt()};
                                         }});
const bool boss =
    addPack("popuplimitpackage", {"BOSS礼包",
                                  [](const Value& offer) {
                                    return Pack{.items = itemsOf(offer["growIds"], offer["values"]),
                                                .shopId = int(offer["shopId"].toInt()),
                                                .price = offer["price"].toInt(),
                                                .before = offer["initialPrice"].toInt(),
                                                .ends = offer["bossFatwaTime"].toInt()};
                                  },
                                  true});

// Nothing opens this one yet.
const bool universal =
    addPack("omnipotentgift", {"万能礼包", [](const Value& offer) {
                                 return Pack{.items = itemsOf(offer),
                                             .shopId = int(offer["shopId"].toInt()),
                                             .price = offer["currentPrice"].toInt(),
                                             .before = offer["originalPrice"].toInt(),
                                             .isBought = offer["universalGiftbagBuy"].toBool()};
                               }});

}  // namespace
