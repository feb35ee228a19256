// Gift packs that are sold for money for a limited time. Each is a row with a title and a function
// that reads the pack from the server's record.
#include "module/kelpora/script/offers/Packs.h"

#include "engine/node/Label.h"
#include "engine/ui/Button.h"
#include "module/hall2/script/component/Buttons.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/component/Offer.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/TableCannonUpgrade.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/guns/Unlock.h"
#include "module/kelpora/script/offers/Offers.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/component/Countdown.h"
#include "module/public/script/utils/Items.h"

namespace {

// What a reader makes of the server's record, in the one form that PackView can show. A reader
// sets just the fields that its kind of pack has. The defaults stand for nothing to buy, no former
// price and no time limit.
struct Pack {
  Value items;
  int shopId = 0;
  // 100 fen are one yuan, so 600 stands for 6 yuan. If originalPrice is 0, the view shows
  // textInsteadOfOriginalPrice in its place.
  int64_t price = 0, originalPrice = 0;  // fen
  int64_t endsAt = 0;                    // server time in ms; 0 if there is no time limit
  bool isBought = false;
  // The title replaces that of the kind, if it isn't empty.
  std::string title, textInsteadOfOriginalPrice;
};

// readPack is a bare function pointer, so a lambda given here can't capture anything: it works
// from the record or from global data. A flag that a row leaves out is false.
struct PackKind {
  const char* title;
  Pack (*readPack)(const Value& record);
  bool closesWhenExpired = false, closesWhenBought = false;
};

class PackView : public OfferPopup {
 public:
  explicit PackView(const PackKind& kind)
      : OfferPopup("kelpora/res/popup/Offer.csb"), kind_(kind) {}

  // The base class calls showOffer() with the opener's arguments, so the pack is already filled in
  // when closeWhenBought() is called.
  void onCreate() override {
    OfferPopup::onCreate();
    if (kind_.closesWhenBought) closeWhenBought(*this, "specialGifgBag");
  }

  // Runs on creation and again when a newer record comes in for an open popup. That is why it sets
  // the texts, the items and the button from scratch and doesn't rely on what was shown before.
  void showOffer(const Value& record) override {
    const Pack pack = kind_.readPack(record);
    setText("Text_title", pack.title.empty() ? kind_.title : pack.title);
    fillPanel("Panel_items", "Panel_item", pack.items, showItem);
    setText("Text_before", pack.originalPrice ? "原价" + yuanText(pack.originalPrice)
                                              : pack.textInsteadOfOriginalPrice);
    // Set in both directions, because an earlier record may have left the button in the other
    // state.
    setShown("Button_buy", pack.shopId != 0);
    if (pack.shopId)
      setBuyButton(part<Button>("Button_buy"), pack.shopId, pack.price, pack.isBought, {"元购买"});
    else
      closeOnMaskTap();  // it is only a preview of a free gift
    // The end of the offer closes the popup only for kinds that ask for it; otherwise the callback
    // does nothing.
    showOfferCountdown(part<Label>("Text_time"), pack.endsAt, TimeStyle::ShortClock, [this] {
      if (kind_.closesWhenExpired) removeSelf();
    });
  }

 private:
  const PackKind kind_;
};

// The lambda copies the kind, because the callers pass a temporary that is gone once this returns.
// The title pointer in the copy stays valid, since the titles are string literals. The result lets
// a constant at namespace scope do the registration before the game starts.
bool addPack(std::string_view key, const PackKind& kind) {
  return addPopup(key, [kind] { return Ref<ViewBase>(make<PackView>(kind)); });
}

// For records with plain field names. It sets no original price, so the line for it stays empty.
Pack readPlainPack(const Value& offer) {
  return {.items = itemsOf(offer),
          .shopId = int(offer["shopId"].toInt()),
          .price = offer["price"].toInt(),
          .endsAt = offer["endTime"].toInt()};
}
const bool isLuckyPackAdded = addPack("luckgifts", {"鸿运礼包", readPlainPack});
const bool isBossPackAdded =
    addPack("popuplimitpackage", {"BOSS礼包",
                                  [](const Value& offer) {
                                    // This record names its fields differently: ids and amounts
                                    // are two separate fields, and the end is in bossFatwaTime.
                                    // The `true` after the lambda is closesWhenExpired.
                                    return Pack{.items = itemsOf(offer["growIds"], offer["values"]),
                                                .shopId = int(offer["shopId"].toInt()),
                                                .price = offer["price"].toInt(),
                                                .originalPrice = offer["initialPrice"].toInt(),
                                                .endsAt = offer["bossFatwaTime"].toInt()};
                                  },
                                  true});

// The pack that unlocks the VIP room.
constexpr int kVipRoomPackShopId = 201;
// Searches the player's own data and returns the first match. The result is a reference, so the
// empty value for "not found" must be static to outlive the call.
const Value& vipRoomPackRecord() {
  for (const Value& record : data().player.getPlayer()["specialGifgBag"])
    if (record["shopId"] == kVipRoomPackShopId) return record;
  static const Value kNoRecord;
  return kNoRecord;
}
const bool isVipRoomPackAdded = addPack(
    "popupvipunlockconfirm",
    {.title = "会员场礼包",
     .readPack =
         [](const Value&) {
           // The argument is ignored: the pack comes from the player's data, and its price from
           // the shop table. No end time is set, so it counts as unlimited.
           const Value& record = vipRoomPackRecord();
           return Pack{.items = itemsOf(record["awardGrowId"], record["awardGrowValue"]),
                       .shopId = int(record["shopId"].toInt()),
                       .price = data().csv.getGameShopByShopId(kVipRoomPackShopId)["price"].toInt(),
                       .originalPrice = record["originalPrice"].toInt()};
         },
     .closesWhenBought = true});

// The free gift for the next cannon level.
const bool isCannonLevelGiftAdded =
    addPack("Gift", {"炮倍礼包", [](const Value&) {
                       const CannonLevel* giftLevel =
                           tables().cannons.getNextGiftRecord(unlockedCannonLevel());
                       // With no further gift, the empty pack leaves the popup with the kind's
                       // title, no items and no buy button.
                       if (!giftLevel) return Pack{};
                       return Pack{.items = giftLevel->awards,
                                   .title = giftLevel->giftName,
                                   .textInsteadOfOriginalPrice = giftLevel->giftDesc()};
                     }});

// Nothing opens these two yet: the custom pack and the universal pack.
const bool isCustomPackAdded = addPack("makegift", {"定制礼包", readPlainPack});
const bool isUniversalPackAdded =
    addPack("omnipotentgift", {"万能礼包", [](const Value& offer) {
                                 // Here the price to pay is in currentPrice, and the record itself
                                 // says whether the pack was bought.
                                 return Pack{.items = itemsOf(offer),
                                             .shopId = int(offer["shopId"].toInt()),
                                             .price = offer["currentPrice"].toInt(),
                                             .originalPrice = offer["originalPrice"].toInt(),
                                             .isBought = offer["universalGiftbagBuy"].toBool()};
                               }});

}  // namespace

// Uses the same lookup as the popup, so both agree on whether there is a pack.
bool isVipRoomPackOnSale() { return bool(vipRoomPackRecord()); }
