// The discounted first purchase. Two of its packs include a card.
#include "module/hall2/script/component/Offer.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/public/script/utils/Items.h"

namespace {

// Builds the list of packs from the firstGift part of the player's record and gives each pack the
// index of its entry in kCardGifts. fillPack uses that index to show the right card button, while
// the price and the buy button come from the goods table by shopId. A separate request supplies
// just the number of buyers.
constexpr size_t kMaxItems = 5;  // the last one is the cannon of the pack's card

struct CardGift {
  const char *caption, *daysText, *windowName;
};
// For each pack. The first one has no card.
constexpr CardGift kCardGifts[] = {
    {}, {"送周卡 ", "·7天", "showWeekCard"}, {"送月卡 ", "·30天", "showMonthCard"}};

class PayFirstView : public ViewBase {
 public:
  PayFirstView() : ViewBase("hall2/res/PayFirstLayer/PayFirstLayer.csb") {}

 protected:
  void onCreate() override {
    closeWhenBought(*this, "firstGift", "currBuyShopId");
    const Value& offer = data().player.getPlayer()["firstGift"];
    Value packs = Value::list();
    // Some channels don't offer the first pack.
    for (size_t i = ChannelData::isHideShowOneYuan(); i < std::size(kCardGifts); ++i) {
      Value pack = offer["firstGiftShop"][i];
      // Rows are numbered without the skipped packs, so the row index can't select the card. With
      // the first pack left out, row 0 still needs kCardGifts[1].
      pack.set("card", i);
      // Has to test shopId, since the line above has already put a field into the pack.
      if (pack.has("shopId")) packs.push(pack);
    }
    fillPanel("Panel_packs", "Panel_pack", packs, fillPack, 16);

    loadFromServer(*this, "charge_first_gift_info", {}, [this](const Value& info) {
      if (info["buyPeople"].toInt() > 0)
        setText("Text_people", "已有 " + info["buyPeople"].toText() + " 人购买");
    });
    const int64_t endsAt = offer["countdownEndTime"].toInt();
    if (endsAt > VQTimeUtil::getCurrentServerTime())
      showCountdown(
          part<Label>("Text_time"), endsAt, [this] { setText("Text_time", ""); },
          [](int64_t secondsLeft) {
            return "限时优惠 " + timeText(secondsLeft, TimeStyle::ShortClock);
          });
  }

 private:
  static void fillPack(const Row& row, const Value& pack) {
    const Value& goods = data().csv.getGameShopByShopId(int(pack["shopId"].toInt()));
    row.setText("Text_name", yuanText(goods["price"].toInt(), "元首充"));
    row.setPicture("Image_chest", textf("DayTreasureLayer/open_%d.png", int(row.index) + 1));
    const Value items = firstFew(itemsOf(pack), kMaxItems);
    // Index 4, the fifth item, after the list has been cut to five.
    const Value cannon = items[kMaxItems - 1];
    row.fillPanel("Panel_items", "Panel_item", items, [](const Row& cell, const Value& item) {
      showItem(cell, item, kFullAmountStyle);
    });
    setGoodsButton(row.part<Button>("Button_buy"), goods);

    const CardGift& card = kCardGifts[pack["card"].toInt()];
    row.setShown("Button_card", card.caption);
    // The entry without a card has null pointers, which must not reach the string concatenation
    // below.
    if (!card.caption) return;
    const std::string cannonName = itemName(int(cannon["growId"].toInt()));
    // The number of days follows the cannon's name, so it is left out when there is no name.
    row.setText("Button_card",
                card.caption + cannonName + (cannonName.empty() ? "" : card.daysText));
    row.click("Button_card", SoundCue::Open,
              [&card] { hall().open(card.windowName, {{"onlyShow", true}}); });
  }
};

}  // namespace

REGISTER_VIEW(PayFirstView);
