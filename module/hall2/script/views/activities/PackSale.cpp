// Three packs, each for its price or all together for less. A player who buys a single one can't
// buy them together any more, so he is asked first.
#include "module/hall2/script/managers/PayWayManager.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

// Sells packs one by one or as a bundle, where either way of buying closes the other. show()
// splits the server's list into single packs and the bundle, adds up the single prices and sets
// the buttons by what has been bought. While nothing has been bought and a bundle exists, a click
// on a single pack goes through confirmSinglePurchase() before any payment.
struct DBJH : ActivityPage {
  DBJH() : ActivityPage({"hall2/res/Activity/new/DBJH/DBJH.csb", "active_pack_sale_info"}) {}

  void show(const Value& info) override {
    Value packs = Value::list(), bundle;
    int64_t totalPrice = 0;
    bool isAnyBought = false;
    for (const Value& pack : info["shopInfo"]) {
      // Any value other than the text "false" marks the bundle. If several entries do, the last
      // one is used. If none does, `bundle` stays null and Panel_all is hidden below.
      if (pack["extraParam"] != "false") {
        bundle = pack;
        continue;
      }
      packs.push(pack);
      totalPrice += pack["price"].toInt();
      isAnyBought = isAnyBought || pack["alreadyBuyCount"].toInt() > 0;
    }
    const bool isBundleBought = bundle["alreadyBuyCount"].toInt() > 0;
    // Single prices of 6, 12 and 30 add up to 48, so a bundle for 40 saves 8.
    const int64_t saving = totalPrice - bundle["price"].toInt();
    showPeriod("Text_activeTime", PeriodFormat::MonthDay);
    setEntryRedDot(false);
    click("Button_rule", SoundCue::Open, [this] { showRules(rules()); });

    // This callback borrows the locals of show() by reference. The click handler inside runs
    // later, so it has to copy the id and the saving.
    fillPanel("Panel_gifts", "Panel_gift", packs, [&](const Row& row, const Value& pack) {
      showGoods(row, pack, {"元购买"});
      // Once a single pack has been bought, the handler from showGoods() stays in place: the
      // bundle is lost already, so there is nothing to ask.
      auto& button = row.part<Button>("Button_buy");
      if (isBundleBought)
        showUnavailable(button, pack, "元购买");
      else if (bundle && !isAnyBought)
        button.onClick = [id = int(pack["shopId"].toInt()), saving] {
          confirmSinglePurchase(id, saving);
        };
    });

    setText("Text_original", "原价" + yuanText(totalPrice));
    setText("Text_tips", "节省" + yuanText(saving));
    setShown("Panel_all", bool(bundle));
    auto& bundleButton = part<Button>("Button_purchase");
    setBuyButton(bundleButton, int(bundle["shopId"].toInt()), bundle["price"].toInt(),
                 isBundleBought, {"元全部购买"});
    // A bought bundle keeps the state that setBuyButton() gave it. Only one that was lost to a
    // single purchase is changed to show its price.
    if (isAnyBought && !isBundleBought) showUnavailable(bundleButton, bundle, "元全部购买");
  }

  // A pack that can't be bought any more still shows its price.
  static void showUnavailable(Button& button, const Value& pack, const char* priceSuffix) {
    // The price takes the place of the label for bought goods. The text needs a variable, because
    // the options get only a pointer to its characters.
    const std::string priceText = yuanText(pack["price"].toInt(), priceSuffix);
    setBuyButton(button, 0, 0, true, {.bought = priceText.c_str()});
  }

  static void confirmSinglePurchase(int shopId, int64_t saving) {
    playCue(SoundCue::Open);
    // Payment starts only in the handler for consent. The second handler is empty, so declining
    // changes nothing.
    newDialog(
        "购买优惠礼包将无法再进行全部购买,是否继续购买?\n(全部购买可立即节省" + yuanText(saving) +
            ")",
        [shopId] { payShopGoods(shopId); }, [] {});
  }

  std::vector<std::string> rules() const {
    const std::string dailyText = currentInfo()["dayRefresh"].toBool() ? "每日" : "";
    return {"活动期间玩家可以用钜惠价格一次性全部购买三个礼包;",
            "活动期间每个礼包" + dailyText + "限购一次;",
            "当玩家单独购买任意优惠礼包后，不可再以钜惠价格一次性购买三个礼包"};
  }
};

}  // namespace

REGISTER_ACTIVITY(64, DBJH, "钜惠礼包");
