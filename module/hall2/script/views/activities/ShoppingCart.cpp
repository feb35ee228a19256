// Two shopping carts. The player fills them with one product from each shelf, and then buys them.
#include <map>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

// A product of a shelf in the form of an item: {growId, value}.
Value itemOf(const Value& thing) { return {{"growId", thing["propId"]}, {"value", thing["cnt"]}}; }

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
                row.setChosen(row.index == cart_);
                row.fillPanel(
                    "Panel_items", "Panel_item", itemsOf(cartAt(row.index)),
                    [](const Row& cell, const Value& item) {
                      if (item["growId"].toInt()) showItem(cell, item);  // 0 if it is empty
                    },
                    0);
                row.click(SoundCue::Open, [this, index = row.index] {
                  cart_ = index;
                  show(this->info());
                });
              });
    for (int shelf : {1, 2}) showShelf(shelf);
    const Value cart = this->cart();
    setText("Text_limitTimes", nameOf(cart) + "剩余" + std::to_string(left(cart)) + "次");
    auto& buy = part<Button>("Button_buy");
    buyButton(buy, 0, cart["price"].toInt(), false, {"元购买"});
    buy.onClick = [this] { pay(); };
    showRefresh();
  }

  static std::string nameOf(const Value& cart) {
    return cart["bagType"] == 2 ? "白银购物车" : "黄金购物车";
  }
  // The cart as the server sent it: with the products that were bought last. If it is empty, this
  // adds what the player has put into it.
  Value cartAt(size_t index) const {
    Value cart = info()["purchaseShopCartBag"][index];
    if (const auto filled = filled_.find(index); filled != filled_.end() && cart["growId"].empty())
      cart.merge(filled->second);
    return cart;
  }
  Value cart() const { return cartAt(cart_); }
  static int64_t left(const Value& cart) {
    return std::max<int64_t>(0, cart["limitCount"].toInt() - cart["alreadyBuyCount"].toInt());
  }
  Value shelf(int number) const {
    Value things = Value::list();
    for (const Value& thing : info()["purchaseShelf"])
      if (thing["bagType"] == cart()["bagType"] && thing["shelfType"] == number) things.push(thing);
    return things;
  }
  Value inCart(int number) const {  // the product from that shelf
    const size_t slot = size_t(number) - 1;
    return {{"growId", cart()["growId"][slot]}, {"value", cart()["growValue"][slot]}};
  }

  void showShelf(int number) {
    const std::string panel = "Panel_shelf_" + std::to_string(number);
    fillPanel(panel, "Panel_thing", shelf(number), [=, this](const Row& row, const Value& thing) {
      showItem(row, withoutTap(itemOf(thing)));
      row.setShown("Image_cz", thing["tag"] == 1);
      row.setChosen(itemOf(thing) == inCart(number));
      row.click(SoundCue::Click, [=, this] { choose(number, thing); });
    });
  }

  void choose(int number, const Value& thing) {
    const Value before = cart();
    Value now = Value::record();
    for (const auto& [field, value] :
         {std::pair("growId", thing["propId"]), {"growValue", thing["cnt"]}}) {
      Value two = Value::list({before[field][0].toInt(), before[field][1].toInt()});
      two.at(size_t(number) - 1) = value;
      now.set(field, two);
    }
    filled_[cart_] = now;
    change([=, this](Value& info, const Value&) {
      info.at("purchaseShopCartBag").at(cart_).merge(now);
    });
  }

  void showRefresh() {
    const int64_t limit = info()["updateShelfLimitCount"].toInt();
    const int64_t rest = limit - info()["updateShelfCount"].toInt();
    setPrice(part<Button>("Button_refresh"), Grow::DIAMOND, info()["updateShelfCost"].toInt());
    setText("Text_lastNum", limit < 0 ? "" : "剩余" + std::to_string(rest) + "次");
    click("Button_refresh", SoundCue::Open, [this] {
      sendRequest("active_happy_purchase_update_shelf", {}, [](Value& info, const Value& reply) {
        for (const char* field : {"updateShelfCount", "purchaseShelf"})
          info.set(field, reply[field]);
      });
    });
  }

  void pay() const {
    playCue(SoundCue::Open);
    if (!left(cart())) return newTip("今日该礼包购买次数已用完！");
    Value order = Value::record();
    for (int number : {1, 2})
      if (!inCart(number)["growId"].toInt()) return newTip("您还未选择购买的商品哦~");
    for (int number : {1, 2}) {
      const Value chosen = inCart(number);
      bool isThere = false;
      for (const Value& thing : shelf(number)) isThere = isThere || itemOf(thing) == chosen;
      if (!isThere) return newTip("您选择物品已经不在购物架上,请重新选择！");
      order.set("propId" + std::to_string(number), chosen["growId"]);
      order.set("cnt" + std::to_string(number), chosen["value"]);
    }
    data().shop.payShopGoods(int(cart()["shopId"].toInt()), order);
  }

  size_t cart_ = 0;
  std::map<size_t, Value> filled_;
};

}  // namespace

REGISTER_ACTIVITY(21, HLG, "欢乐购");
