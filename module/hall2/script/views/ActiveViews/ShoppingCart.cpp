// Two carts that the player fills himself, one thing from each shelf, before he buys them.
#include "module/hall2/script/views/ActiveViews/ActivityPage.h"

namespace {

constexpr const char* kCarts[] = {"黄金购物车", "白银购物车"};

// A thing of a shelf as items go: {growId, value}.
Value itemOf(const Value& thing) { return {{"growId", thing["propId"]}, {"value", thing["cnt"]}}; }

struct HLG : ActivityPage {
  HLG() : ActivityPage({"hall2/res/Activity/new/HLG/HLG.csb", "active_happy_purchase"}) {}

  void show(const Value& info) override {
    showPeriod("Text_activeTime", Period::MonthDay);
    setNews(false);
    fillPanel("Panel_carts", "Panel_cart", info["purchaseShopCartBag"],
              [this](const Row& row, const Value& cart) {
                const size_t type = size_t(cart["bagType"].toInt(1)) - 1;
                row.setText("Text_cart", type < 2 ? kCarts[type] : "");
                row.setPicture("Image_cart",
                               "Activity/new/HLG/cart" + std::to_string(type + 1) + ".png");
                row.setChosen(row.index == cart_);
                row.fillPanel("Panel_items", "Panel_item", itemsOf(cart), showItem, 0);
                row.click(Cue::Open, [this, index = row.index] {
                  cart_ = index;
                  show(this->info());
                });
              });
    for (int shelf : {1, 2}) showShelf(shelf);
    const Value& cart = this->cart();
    setText("Text_limitTimes", "今日剩余" + std::to_string(left(cart)) + "次");
    auto& buy = part<Button>("Button_buy");
    buyButton(buy, 0, cart["price"].toInt(), false, {"元购买"});
    buy.onClick = [this] { pay(); };
    showRefresh();
  }

  const Value& cart() const { return info()["purchaseShopCartBag"][cart_]; }
  static int64_t left(const Value& cart) {
    return std::max<int64_t>(0, cart["limitCount"].toInt() - cart["alreadyBuyCount"].toInt());
  }
  Value shelf(int number) const {
    Value things = Value::list();
    for (const Value& thing : info()["purchaseShelf"])
      if (thing["bagType"] == cart()["bagType"] && thing["shelfType"] == number) things.push(thing);
    return things;
  }
  Value inCart(int number) const {  // what the cart holds of that shelf
    const size_t slot = size_t(number) - 1;
    return {{"growId", cart()["growId"][slot]}, {"value", cart()["growValue"][slot]}};
  }

  void showShelf(int number) {
    const std::string panel = "Panel_shelf_" + std::to_string(number);
    fillPanel(panel, "Panel_thing", shelf(number), [=, this](const Row& row, const Value& thing) {
      showItem(row, withoutTap(itemOf(thing)));
      row.setShown("Image_cz", thing["tag"] == 1);
      row.setChosen(itemOf(thing) == inCart(number));
      row.click(Cue::Click, [=, this] { choose(number, thing); });
    });
  }

  void choose(int number, const Value& thing) {
    change([=, this](Value& info, const Value&) {
      Value& cart = info.at("purchaseShopCartBag").at(cart_);
      for (const auto& [field, value] :
           {std::pair("growId", thing["propId"]), {"growValue", thing["cnt"]}}) {
        Value two = Value::list({cart[field][0].toInt(), cart[field][1].toInt()});
        two.at(size_t(number) - 1) = value;
        cart.set(field, two);
      }
    });
  }

  void showRefresh() {
    const int64_t limit = info()["updateShelfLimitCount"].toInt();
    const int64_t rest = limit - info()["updateShelfCount"].toInt();
    setPrice(part<Button>("Button_refresh"), Grow::DIAMOND, info()["updateShelfCost"].toInt());
    setText("Text_lastNum", limit < 0 ? "" : "剩余" + std::to_string(rest) + "次");
    click("Button_refresh", Cue::Open, [this] {
      act("active_happy_purchase_update_shelf", {}, [](Value& info, const Value& reply) {
        for (const char* field : {"updateShelfCount", "purchaseShelf"})
          info.set(field, reply[field]);
      });
    });
  }

  void pay() const {
    playCue(Cue::Open);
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
};

}  // namespace

REGISTER_ACTIVITY(21, HLG, "欢乐购");
