// Packs that the server has put together for this player: up to three, each with a rebate.
#include "module/hall2/script/component/kit.h"

namespace {

class PersonalGift : public ViewBase {
 public:
  PersonalGift() : ViewBase("hall2/res/shop/PersonalGift.csb") {}

 protected:
  void onCreate() override {
    observe(data().player.changed, [this](int growId) {
      if (growId != PlayerStore::kPlayerRecord) return;
      offer()["shopInfo"].empty() ? removeSelf() : refresh();  // he can buy only one of them
    });
    refresh();
  }

 private:
  static const Value& offer() { return data().player.getPlayer()["customGift"]; }

  void refresh() {
    fillPanel("Panel_gifts", "Panel_gift", offer()["shopInfo"], [](Row row, const Value& pack) {
      showGoods(row, pack, {"元购买"});
      row.setText("Text_discount", "返利" + pack["rebateDisplay"].toText() + "%");
    });
    showOfferCountdown(part<Label>("Text_lastTime"), offer()["endTime"].toInt(),
                       TimeStyle::ShortClock);
  }
};

}  // namespace

REGISTER_VIEW(PersonalGift);
