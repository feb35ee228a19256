// The window with the discount packs. It closes when all are sold.
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/ShopData.h"

namespace {

class PaySaleView : public ViewBase {
 public:
  PaySaleView() : ViewBase("hall2/res/discount/DiscountNode.csb") {}

 protected:
  void onCreate() override {
    getApp().addView("PacksPage", {}, &part("Panel_packs"));
    observe(data().player.changed, [this](int growId) {
      if (growId == PlayerStore::kPlayerRecord) closeIfEmpty();
    });
    closeIfEmpty();
  }

 private:
  void closeIfEmpty() {
    if (!ShopData::isCheckPaySale()) performWithDelay([this] { removeSelf(); }, 0.05);
  }
};

}  // namespace

REGISTER_VIEW(PaySaleView);
