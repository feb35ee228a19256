#include "module/hall2/script/managers/PayWayManager.h"

#include <algorithm>
#include <utility>

#include "engine/scene/Director.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/HeldPrizes.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Ask.h"
#include "module/sdk/util/VQInterface.h"

namespace {

// The first of each way that can be used here, in the server's order. Alipay may also give credit.
Value payable(const Value& offers, const Value& shopId) {
  std::vector<Value> ways;
  Value credit;
  for (Value way : offers) {
    const Value label = vqInterface().payLabel(way["label"].toText());
    const auto same = [&](const Value& other) { return other["label"] == label; };
    if (label == "" || std::ranges::any_of(ways, same)) continue;
    way.set("label", label);
    way.set("shopId", shopId);
    ways.push_back(way);
    if (label != "zhifubao" || !vqInterface().call("isSuppprtPcredit").toBool()) continue;
    credit = way;
    credit.set("label", "huabei");
  }
  if (credit) ways.push_back(credit);
  return ways;
}

}  // namespace

void PayWayManager::initConfig(int shopId, const Value& happyPurchase) {
  order_ = {{"shopId", shopId}};
  Value request = order_;
  if (!happyPurchase.isNull()) request.set("happyPurchase", happyPurchase);
  ask(*director().getRunningScene(), "game_shop_search", request);
}

void PayWayManager::MsgData(const Value& reply) {
  const Value& offers = reply["shops"];
  const Value& others = offers[0]["shopId"];  // not every server says for what it offers them
  if (order_.isNull() || (others.toInt() && others != order_["shopId"])) return;
  Value order = std::exchange(order_, {});
  const Value ways = payable(offers, order["shopId"]);
  if (ways.empty()) return newTip(offers.empty() ? "未配置对应支付" : "本地未配置支付");
  order.set("PayWay", ways);
  if (ways.size() > 1) {
    hall().addView("PaySelectView", order);
    return;
  }
  const auto pay = [this, order] { this->pay(1, order); };
  if (loginManager().isneedthird_bind())
    loginManager().third_bind(pay);  // what a guest buys must not be lost with the device
  else
    pay();
}

// The server tells of a purchase once. Who was away for so long that he had to log in again may
// have missed it, and must not pay twice.
void PayWayManager::pay(int way, const Value& order, const Object* owner,
                        std::function<void()> done) {
  payment_ = make<Payment>();
  data().shop.paid.connect(payment_.get(), [this](const Value&, int) {
    vqInterface().endOrder();
    payment_ = nullptr;
  });
  loginManager().succeeded.connect(payment_.get(), [this](const Value&) { warn(); });
  vqInterface().GamePay(way, order, owner, std::move(done));
}

void PayWayManager::warn() {
  payment_ = nullptr;
  hall().removeView("PaySelectView");
  constexpr double kLobby = 1;  // until it has taken the place of the login screen
  tellLater(
      [] {
        newDialog("如果您已完成支付，商品会直接发放。请先查看金币、背包和邮件，以免重复购买。");
      },
      kLobby);
}
