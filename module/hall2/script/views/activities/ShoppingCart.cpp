// Two shopping carts. The player fills them with one product from each shelf, and then buys them.
#include <map>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

// A product of a shelf in the form of an item: {growId, value}.
Value itemOf(const Value& product) {
  return {{"growId", product["propId"]}, {"value", product["cnt"]}};
}

struct HLG : ActivityPage {
  HLG() : ActivityPage({"hall2/res/Activity/new/HLG/HLG.csb", "active_happy_purchase"}) {}

  void show(const Value& info) override {
    showPeriod("Text_activeTime", Period::MonthDay);
    setEntryRedDot(false);
    fillPanel("Panel_carts", "Panel_cart", info["purchaseShopCartBag"],
              [this](const Row& row, const Value& cart) {
                row.setText("Text_cart", nameOf(cart));
                row.setPicture("Image_cart",
                               "Activity/new/HLG/cart" + cart["bagType"].toText("1") + ".png");
                row.setChosen(row.index == cartIndex_);
                row.fillPanel(
                    "Panel_items", "Panel_item", itemsOf(cartAt(row.index)),
                    [](const Row& cell, const Value& item) {
                      if (item["growId"].toInt()) showItem(cell, item);  // 0 if it is empty
                    },
                    0);
                row.click(SoundCue::Open, [this, index = row.index] {
                  cartIndex_ = index;
                  show(this->info());
                });
              });
    for (int shelf : {1, 2}) showShelf(shelf);
    const Value cart = this->cart();
    setText("Text_limitTimes", nameOf(cart) + "剩余" + std::to_string(purchasesLeft(cart)) + "次");
    auto& purchaseButton = part<Button>("Button_buy");
    setBuyButton(purchaseButton, 0, cart["price"].toInt(), false, {"元购买"});
    purchaseButton.onClick = [this] { pay(); };
    showRefresh();
  }

  static std::string nameOf(const Value& cart) {
    return cart["bagType"] == 2 ? "白银购物车" : "黄金购物车";
  }
  // The cart as the server sent it: with the products that were bought last. If it is empty, this
  // adds what the player has put into it.
  Value cartAt(size_t index) const {
    Value cart = info()["purchaseShopCartBag"][index];
    if (const auto products = chosenProducts_.find(index);
        products != chosenProducts_.end() && cart["growId"].empty())
      cart.merge(products->second);
    return cart;
  }
  Value cart() const { return cartAt(cartIndex_); }
  static int64_t purchasesLeft(const Value& cart) {
    return std::max<int64_t>(0, cart["limitCount"].toInt() - cart["alreadyBuyCount"].toInt());
  }
  Value shelf(int shelfNumber) const {
    Value products = Value::list();
    for (const Value& product : info()["purchaseShelf"])
      if (product["bagType"] == cart()["bagType"] && product["shelfType"] == shelfNumber)
        products.push(product);
    return products;
  }
  Value productInCart(int shelfNumber) const {  // the product from that shelf
    const size_t slot = size_t(shelfNumber) - 1;
    return {{"growId", cart()["growId"][slot]}, {"value", cart()["growValue"][slot]}};
  }

  void showShelf(int shelfNumber) {
    const std::string panel = "Panel_shelf_" + std::to_string(shelfNumber);
    fillPanel(panel, "Panel_thing", shelf(shelfNumber),
              [=, this](const Row& row, const Value& product) {
                showItem(row, withoutTap(itemOf(product)));
                row.setShown("Image_cz", product["tag"] == 1);
                row.setChosen(itemOf(product) == productInCart(shelfNumber));
                row.click(SoundCue::Click, [=, this] { choose(shelfNumber, product); });
              });
  }

  void choose(int shelfNumber, const Value& product) {
    const Value previousCart = cart();
    Value newProducts = Value::record();
    for (const auto& [field, value] :
         {std::pair("growId", product["propId"]), {"growValue", product["cnt"]}}) {
      Value values = Value::list({previousCart[field][0].toInt(), previousCart[field][1].toInt()});
      values.at(size_t(shelfNumber) - 1) = value;
      newProducts.set(field, values);
    }
    chosenProducts_[cartIndex_] = newProducts;
    change([=, this](Value& info, const Value&) {
      info.at("purchaseShopCartBag").at(cartIndex_).merge(newProducts);
    });
  }

  void showRefresh() {
    const int64_t limit = info()["updateShelfLimitCount"].toInt();
    const int64_t refreshesLeft = limit - info()["updateShelfCount"].toInt();
    setPrice(part<Button>("Button_refresh"), Grow::DIAMOND, info()["updateShelfCost"].toInt());
    setText("Text_lastNum", limit < 0 ? "" : "剩余" + std::to_string(refreshesLeft) + "次");
    click("Button_refresh", SoundCue::Open, [this] {
      sendRequest("active_happy_purchase_update_shelf", {}, [](Value& info, const Value& reply) {
        for (const char* field : {"updateShelfCount", "purchaseShelf"})
          info.set(field, reply[field]);
      });
    });
  }

  void pay() const {
    playCue(SoundCue::Open);
    if (!purchasesLeft(cart())) return newTip("今日该礼包购买次数已用完！");
    Value order = Value::record();
    for (int shelfNumber : {1, 2})
      if (!productInCart(shelfNumber)["growId"].toInt()) return newTip("您还未选择购买的商品哦~");
    for (int shelfNumber : {1, 2}) {
      const Value chosenItem = productInCart(shelfNumber);
      bool isOnShelf = false;
      for (const Value& product : shelf(shelfNumber))
        isOnShelf = isOnShelf || itemOf(product) == chosenItem;
      if (!isOnShelf) return newTip("您选择物品已经不在购物架上,请重新选择！");
      order.set("propId" + std::to_string(shelfNumber), chosenItem["growId"]);
      order.set("cnt" + std::to_string(shelfNumber), chosenItem["value"]);
    }
    data().shop.payShopGoods(int(cart()["shopId"].toInt()), order);
  }

  size_t cartIndex_ = 0;
  std::map<size_t, Value> chosenProducts_;
};

}  // namespace

REGISTER_ACTIVITY(21, HLG, "欢乐购");
