// A discounted cannon with additional items. It can be bought once.
#include "module/hall2/script/component/Offer.h"
#include "module/hall2/script/component/kit.h"

namespace {

// Fills the window from the first entry of the player's "gunGiftbag": its first item becomes the
// large picture, the others fill the panel, and the same entry supplies the prices and whether it
// was bought.
class BatteryGiftView : public ViewBase {
 public:
  BatteryGiftView() : ViewBase("hall2/res/batteryGift/LayerBatteryGift.csb") {}

 protected:
  void onCreate() override {
    closeWhenBought(*this, "gunGiftbag");
    const Value& gift = data().player.getPlayer()["gunGiftbag"][0];
    Value items = itemsOf(gift);
    if (!items.empty()) {
      showItemIcon(part<Sprite>("Image_gun"), int(items[0]["growId"].toInt()));
      // The first item is already the large picture, so it would appear twice if it stayed in the
      // list.
      items.eraseAt(0);
    }
    fillPanel("Panel_items", "Panel_item", items, showItem);
    setText("Text_originalCost", "原价" + yuanText(gift["originalPrice"].toInt()));
    setBuyButton(part<Button>("Button_buy"), int(gift["shopId"].toInt()),
                 gift["currentPrice"].toInt(), gift["gunGiftbagBuy"].toBool(), {"元购买"});
  }
};

}  // namespace

REGISTER_VIEW(BatteryGiftView);
