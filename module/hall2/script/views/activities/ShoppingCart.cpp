// Two shopping carts. The player fills them with one product from each shelf, and then buys them.
#include <map>

#include "module/game/def/Grow.h"
#include "module/hall2/script/managers/PayWayManager.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

// A product of a shelf in the form of an item: {growId, value}.
Value asItem(const Value& product) {
  // itemInCart() returns the same two fields, so a product on a shelf and the content of a cart
  // can be compared with ==.
  return {{"growId", product["propId"]}, {"value", product["cnt"]}};
}

// Most of the page depends on the chosen cart: its `bagType` selects the products of both shelves,
// and its `growId` and `growValue` hold one entry for each shelf. A tap on a product changes these
// lists through choose(), and pay() checks them against the shelves before it sends them.
struct HLG : ActivityPage {
  HLG() : ActivityPage({"hall2/res/Activity/new/HLG/HLG.csb", "active_happy_purchase"}) {}

  void show(const Value& info) override {
    showPeriod("Text_activeTime", PeriodFormat::MonthDay);
    setEntryRedDot(false);
    fillPanel("Panel_carts", "Panel_cart", info["purchaseShopCartBag"],
              [this](const Row& row, const Value& cart) {
                row.setText("Text_cart", cartName(cart));
                row.setPicture("Image_cart",
                               "Activity/new/HLG/cart" + cart["bagType"].toText("1") + ".png");
                row.setChosen(row.index == chosenCartIndex_);
                row.fillPanel(
                    "Panel_items", "Panel_item", itemsOf(cartAt(row.index)),
                    [](const Row& cell, const Value& item) {
                      if (item["growId"].toInt())  // 0 if it is empty
                        showItem(cell, withUntappablePicture(item));
                    },
                    0);
                // Shows the whole page again, because the shelves, the price and the remaining
                // purchases belong to the chosen cart.
                row.click(SoundCue::Open, [this, index = row.index] {
                  chosenCartIndex_ = index;
                  show(currentInfo());
                });
              });
    for (int shelfNumber : {1, 2}) showShelf(shelfNumber);
    const Value cart = chosenCart();
    setText("Text_limitTimes",
            cartName(cart) + "剩余" + std::to_string(purchasesLeft(cart)) + "次");
    auto& purchaseButton = part<Button>("Button_buy");
    setBuyButton(purchaseButton, 0, cart["price"].toInt(), false, {"元购买"});
    // Set after setBuyButton(), so that a tap runs pay() with its checks. The button itself gets 0
    // as the number of the goods.
    purchaseButton.onClick = [this] { pay(); };
    showRefreshButton();
  }

  static std::string metalName(const Value& cart) { return cart["bagType"] == 2 ? "白银" : "黄金"; }
  static std::string cartName(const Value& cart) { return metalName(cart) + "购物车"; }
  // The cart as the server sent it: with the products that were bought last. If it is empty, this
  // adds what the player has put into it.
  Value cartAt(size_t index) const {
    Value cart = currentInfo()["purchaseShopCartBag"][index];
    // Products from the server take precedence. The map is used just if `growId` of the cart is
    // empty, for example after the record has been loaded again before a purchase.
    if (const auto products = chosenProductsByCart_.find(index);
        products != chosenProductsByCart_.end() && cart["growId"].empty())
      cart.merge(products->second);
    return cart;
  }
  Value chosenCart() const { return cartAt(chosenCartIndex_); }
  static int64_t purchasesLeft(const Value& cart) {
    // With a limit of 3 and 1 bought, 2 are left. The result doesn't go below 0 if more were
    // bought than the limit allows.
    return std::max<int64_t>(0, cart["limitCount"].toInt() - cart["alreadyBuyCount"].toInt());
  }
  Value productsOnShelf(int shelfNumber) const {
    Value products = Value::list();
    for (const Value& product : currentInfo()["purchaseShelf"])
      if (product["bagType"] == chosenCart()["bagType"] && product["shelfType"] == shelfNumber)
        products.push(product);
    return products;
  }
  Value itemInCart(int shelfNumber) const {  // the product from that shelf
    // Shelves are numbered from 1 and the lists from 0, so shelf 2 is slot 1. A `growId` of 0
    // means that nothing has been chosen from the shelf.
    const size_t slot = size_t(shelfNumber) - 1;
    return {{"growId", chosenCart()["growId"][slot]}, {"value", chosenCart()["growValue"][slot]}};
  }

  void showShelf(int shelfNumber) {
    const std::string panel = "Panel_shelf_" + std::to_string(shelfNumber);
    setText("Text_shelf_" + std::to_string(shelfNumber),
            metalName(chosenCart()) + (shelfNumber == 1 ? "商品" : "赠品"));
    fillPanel(panel, "Panel_thing", productsOnShelf(shelfNumber),
              [=, this](const Row& row, const Value& product) {
                showItem(row, withUntappablePicture(asItem(product)));
                row.setShown("Image_cz", product["tag"] == 1);
                // Compares the item and its count, so the same item with another count isn't
                // marked.
                row.setChosen(asItem(product) == itemInCart(shelfNumber));
                row.click(SoundCue::Click, [=, this] { choose(shelfNumber, product); });
              });
  }

  // Replaces the slot of one shelf and keeps the other. If `growId` is [11, 0] and the player
  // takes product 25 from shelf 2, it becomes [11, 25], and `growValue` changes in the same way.
  void choose(int shelfNumber, const Value& product) {
    const Value previousCart = chosenCart();
    Value newProducts = Value::record();
    for (const auto& [field, value] :
         {std::pair("growId", product["propId"]), {"growValue", product["cnt"]}}) {
      // toInt() makes a number of both entries, so the list has two slots even if the cart was
      // empty before.
      Value values = Value::list({previousCart[field][0].toInt(), previousCart[field][1].toInt()});
      values.at(size_t(shelfNumber) - 1) = value;
      newProducts.set(field, values);
    }
    // Stored in two places: the map keeps the choice when a newly loaded record has an empty cart,
    // and the record needs it because cartAt() ignores the map once the cart there has products.
    chosenProductsByCart_[chosenCartIndex_] = newProducts;
    changeRecord([=, this](Value& info, const Value&) {
      info.at("purchaseShopCartBag").at(chosenCartIndex_).merge(newProducts);
    });
  }

  void showRefreshButton() {
    const int64_t refreshLimit = currentInfo()["updateShelfLimitCount"].toInt();
    const int64_t refreshesLeft = refreshLimit - currentInfo()["updateShelfCount"].toInt();
    setPrice(part<Button>("Button_refresh"), Grow::DIAMOND,
             currentInfo()["updateShelfCost"].toInt());
    // A negative limit shows no number of refreshes. With a limit of 5 and 2 used, 3 are left.
    setText("Text_lastNum", refreshLimit < 0 ? "" : "剩余" + std::to_string(refreshesLeft) + "次");
    click("Button_refresh", SoundCue::Open, [this] {
      // Replaces the shelves but not the carts, so a chosen product may no longer be on its shelf.
      // That is why pay() looks for it again.
      sendRequest("active_happy_purchase_update_shelf", {}, [](Value& info, const Value& reply) {
        for (const char* field : {"updateShelfCount", "purchaseShelf"})
          info.set(field, reply[field]);
      });
    });
  }

  void pay() const {
    playCue(SoundCue::Open);
    if (!purchasesLeft(chosenCart())) return newTip("今日该礼包购买次数已用完！");
    Value cartContents = Value::record();
    // Both slots are checked before the shelves are searched, so a half-filled cart gets the
    // message about the missing choice.
    for (int shelfNumber : {1, 2})
      if (!itemInCart(shelfNumber)["growId"].toInt()) return newTip("您还未选择购买的商品哦~");
    // The fields are numbered like the shelves: `propId1` and `cnt1` come from the first one,
    // `propId2` and `cnt2` from the second.
    for (int shelfNumber : {1, 2}) {
      const Value chosenItem = itemInCart(shelfNumber);
      bool isOnShelf = false;
      for (const Value& product : productsOnShelf(shelfNumber))
        isOnShelf = isOnShelf || asItem(product) == chosenItem;
      // The item and its count must both match a product that is on the shelf now.
      if (!isOnShelf) return newTip("您选择物品已经不在购物架上,请重新选择！");
      cartContents.set("propId" + std::to_string(shelfNumber), chosenItem["growId"]);
      cartContents.set("cnt" + std::to_string(shelfNumber), chosenItem["value"]);
    }
    payShopGoods(int(chosenCart()["shopId"].toInt()), cartContents);
  }

  // Index in `purchaseShopCartBag`, and the key of the map below. It keeps its value when show()
  // runs again.
  size_t chosenCartIndex_ = 0;
  std::map<size_t, Value> chosenProductsByCart_;
};

}  // namespace

REGISTER_ACTIVITY(21, HLG, "欢乐购");
