// The discounted first purchase. Two of its packs include a card.
#include "module/hall2/script/component/Offer.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/kit.h"
#include "module/public/script/utils/Items.h"

namespace {

constexpr size_t kShown = 4;  // items; a fifth is the cannon of the pack's card

struct CardGift {
  const char *name, *days, *opener;
};
constexpr CardGift kCards[] = {
    {}, {"送周卡 ", "·7天", "showWeekCard"}, {"送月卡 ", "·30天", "showMonthCard"}};

class PayFirstView : public ViewBase {
 public:
  PayFirstView() : ViewBase("hall2/res/PayFirstLayer/PayFirstLayer.csb") {}

 protected:
  void onCreate() override {
    closeWhenBought(*this, "firstGift", "currBuyShopId");
    const Value& offer = data().player.getPlayer()["firstGift"];
    Value packs = Value::list();
    for (size_t i = ChannelData::isHideShowOneYuan(); i < std::size(kCards); ++i) {
      Value pack = offer["firstGiftShop"][i];
      pack.set("card", i);
      if (pack.has("shopId")) packs.push(pack);
    }
    fillPanel("Panel_packs", "Panel_pack", packs, fill, 16);

    load(*this, "charge_first_gift_info", {}, [this](const Value& info) {
      if (info["buyPeople"].toInt() > 0)
        setText("Text_people", "已有 " + info["buyPeople"].toText() + " 人购买");
    });
    const int64_t end = offer["countdownEndTime"].toInt();
    if (end > VQTimeUtil::getCurrentServerTime())
      countdown(
          part<Label>("Text_time"), end, [this] { setText("Text_time", ""); },
          [](int64_t left) { return "限时优惠 " + timeText(left, TimeStyle::ShortClock); });
  }

 private:
  static void fill(const Row& row, const Value& pack) {
    const Value& goods = data().csv.getGameShopByShopId(int(pack["shopId"].toInt()));
    row.setText("Text_name", yuanText(goods["price"].toInt(), "元首充"));
    row.setPicture("Image_chest", textf("DayTreasureLayer/open_%d.png", int(row.index) + 1));
    const Value items = itemsOf(pack);
    const Value gun = items[kShown];
    row.fillPanel("Panel_items", "Panel_item", firstFew(items, kShown), showItem);
    shopButton(row.part<Button>("Button_buy"), goods);

    const CardGift& card = kCards[pack["card"].toInt()];
    row.setShown("Button_card", card.name);
    if (!card.name) return;
    const std::string name = itemName(int(gun["growId"].toInt()));
    row.setText("Button_card", card.name + name + (name.empty() ? "" : card.days));
    row.click("Button_card", SoundCue::Open,
              [&card] { hall().open(card.opener, {{"onlyShow", true}}); });
  }
};

}  // namespace

REGISTER_VIEW(PayFirstView);
