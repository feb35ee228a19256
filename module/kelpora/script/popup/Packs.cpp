// Gift packs that are sold for money for a limited time. Each is a row with a title and a function
// that reads the pack from the server's record.
#include "module/kelpora/script/popup/Packs.h"

#include "engine/draw/Label.h"
#include "engine/ui/Button.h"
#include "module/hall2/script/component/Buttons.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/component/Offer.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/TableCannonUpgrade.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/guns/Unlock.h"
#include "module/kelpora/script/hud/Offers.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/public/script/component/Countdown.h"
#include "module/public/script/utils/Items.h"

namespace {

// The common form of the packs, whose records differ in their field names. sell() needs nothing
// but this, so a new kind of pack takes a reader and no change to the view.
struct Pack {
  Value items;
  int shopId = 0;
  int64_t price = 0, oldPrice = 0;  // fen
  // Compared with the server's clock, so a reader passes it on unchanged.
  int64_t endsAt = 0;               // server time in ms; 0 if there is no time limit
  bool isBought = false;
  std::string title, text;  // instead of the row's title; the text if there is no old price
};

// The rows are written without field names in places, so the order of the members matters: a third
// value is closesAtEnd, a fourth closesWhenPaid. readPack can't hold captures, being a plain
// function pointer.
struct PackRow {
  const char* title;
  Pack (*readPack)(const Value& record);
  bool closesAtEnd = false, closesWhenPaid = false;
};

class PackView : public OfferPopup {
 public:
  explicit PackView(const PackRow& row) : OfferPopup("kelpora/res/popup/Offer.csb"), row_(row) {}

  // row_ is set in the constructor, before this runs, which sell() depends on: the base class
  // calls it from its own onCreate().
  void onCreate() override {
    OfferPopup::onCreate();
    if (row_.closesWhenPaid) closeWhenBought(*this, "specialGifgBag");
  }

  // Turns the record into a Pack and fills the layout from it. May run more than once for one
  // popup, so what depends on the pack is set again here and not in onCreate().
  void sell(const Value& record) override {
    const Pack pack = row_.readPack(record);
    setText("Text_title", pack.title.empty() ? row_.title : pack.title);
    fillPanel("Panel_items", "Panel_item", pack.items, showItem);
    setText("Text_before", pack.oldPrice ? "原价" + yuanText(pack.oldPrice) : pack.text);
    // A shopId of 0 marks a pack that can't be bought, such as the cannon gift below.
    setShown("Button_buy", pack.shopId != 0);
    if (pack.shopId)
      setBuyButton(part<Button>("Button_buy"), pack.shopId, pack.price, pack.isBought, {"元购买"});
    // Passed on for unlimited packs too, with an end of 0. The callback needs `this` because the
    // row decides whether the popup closes.
    showOfferCountdown(part<Label>("Text_time"), pack.endsAt, TimeStyle::ShortClock, [this] {
      if (row_.closesAtEnd) removeSelf();
    });
  }

 private:
  // A copy of its own, so the view doesn't depend on how long the registration's row lives.
  const PackRow row_;
};

// Keeps the row by value inside the factory and builds a new view from it for each opening. Keys
// must be unique across the popups: addPopup() throws on a second one.
bool addPack(std::string_view key, const PackRow& row) {
  return addPopup(key, [row] { return Ref<ViewBase>(make<PackView>(row)); });
}

// Shared by the packs whose record has shopId, price and endTime. oldPrice and text keep their
// defaults, so nothing is shown for the former price.
Pack plainPack(const Value& offer) {
  return {.items = itemsOf(offer),
          .shopId = int(offer["shopId"].toInt()),
          .price = offer["price"].toInt(),
          .endsAt = offer["endTime"].toInt()};
}
const bool power = addPack("luckgifts", {"鸿运礼包", plainPack});
const bool boss =
    addPack("popuplimitpackage", {"BOSS礼包",
                                  [](const Value& offer) {
                                    // The old price is called initialPrice here, and the items are
                                    // given as two fields, growIds and values.
                                    return Pack{.items = itemsOf(offer["growIds"], offer["values"]),
                                                .shopId = int(offer["shopId"].toInt()),
                                                .price = offer["price"].toInt(),
                                                .oldPrice = offer["initialPrice"].toInt(),
                                                .endsAt = offer["bossFatwaTime"].toInt()};
                                  },
                                  true});

// The pack that unlocks the VIP room.
constexpr int kVipUnlockShopId = 201;
// Returns a reference and avoids copying the record. kNone is static for that reason: a local
// would be gone when the caller reads it. If several packs have this shopId, the first counts.
const Value& vipUnlockPack() {
  for (const Value& pack : data().player.getPlayer()["specialGifgBag"])
    if (pack["shopId"] == kVipUnlockShopId) return pack;
  static const Value kNone;
  return kNone;
}
const bool members = addPack(
    "popupvipunlockconfirm",
    {.title = "会员场礼包",
     .readPack =
         [](const Value&) {
           // Looked up when the popup is filled, not at registration, when there is no player data
           // to read yet. What the opener passed isn't used.
           const Value& pack = vipUnlockPack();
           return Pack{.items = itemsOf(pack["awardGrowId"], pack["awardGrowValue"]),
                       .shopId = int(pack["shopId"].toInt()),
                       .price = data().csv.getGameShopByShopId(kVipUnlockShopId)["price"].toInt(),
                       .oldPrice = pack["originalPrice"].toInt()};
         },
     .closesWhenPaid = true});

// The free gift for the next cannon level.
const bool gift = addPack(
    "Gift", {"炮倍礼包", [](const Value&) {
               // Depends on the level unlocked at this moment, so the same popup shows another
               // gift after an upgrade. A null level means that none is left, and an empty pack is
               // shown under the row's title.
               const CannonLevel* level = tables().cannons.getNextGiftRecord(unlockedLevel());
               if (!level) return Pack{};
               return Pack{.items = level->awards, .title = level->gift, .text = level->giftDesc()};
             }});

// Nothing opens these two yet: the custom pack and the universal pack.
const bool custom = addPack("makegift", {"定制礼包", plainPack});
const bool universal =
    addPack("omnipotentgift", {"万能礼包", [](const Value& offer) {
                                 // The only reader that sets isBought, which goes on to the buy
                                 // button. It sets no end time.
                                 return Pack{.items = itemsOf(offer),
                                             .shopId = int(offer["shopId"].toInt()),
                                             .price = offer["currentPrice"].toInt(),
                                             .oldPrice = offer["originalPrice"].toInt(),
                                             .isBought = offer["universalGiftbagBuy"].toBool()};
                               }});

}  // namespace

// True if the search above found a record. It reads the current player data at each call, so the
// answer can change while the game runs.
bool offersVipUnlock() { return bool(vipUnlockPack()); }
