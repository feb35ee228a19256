#include "module/hall2/script/managers/PayWayManager.h"

#include <algorithm>
#include <utility>

#include "engine/file/Files.h"
#include "module/hall2/script/MyApp.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/public/script/pb/Cmd.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/util/VQInterface.h"

void PayWayManager::initConfig(int shopId, const Value& happyPurchase) {
  order_ = {{"shopId", shopId}};
  Value request = order_;
  if (!happyPurchase.isNull()) request.set("happyPurchase", happyPurchase);
  cmd("game_shop_search", request);
}

void PayWayManager::MsgData(const Value& reply) {
  const Value& shops = reply["shops"];
  const bool others = !shops.empty() && shops[0]["shopId"] != order_["shopId"];
  if (order_.isNull() || others) return;
  PayCount(shops);
}

void PayWayManager::PayCount(const Value& shops) {
  Value order = std::exchange(order_, {});
  const Value known = files().readJson("hall2/res/pay/payways.json");
  if (known.empty()) return newTip("本地未配置支付");

  Value ways = Value::list();
  const auto offered = [&](const Value& label) {
    return std::ranges::any_of(ways, [&](const Value& way) { return way["label"] == label; });
  };
  for (Value way : shops) {
    const Value& label = known[way["label"].toText()];  // the server says "ali" for "zhifubao"
    if (label.isNull() || offered(label)) continue;
    way.set("label", label);
    ways.push(way);
  }
  if (ways.empty()) return newTip("未配置对应支付");

  if (offered("zhifubao") && vqInterface().call("isSuppprtPcredit").toBool()) {
    Value credit =
        *std::ranges::find(ways, Value("zhifubao"), [](auto& way) { return way["label"]; });
    credit.set("label", "huabei");
    ways.push(credit);
  }
  order.set("PayWay", ways);
  if (ways.size() > 1) {
    hall().addView("PaySelectView", order);
    return;
  }
  const auto pay = [order] { vqInterface().GamePay(1, order); };
  if (loginManager().isneedthird_bind())
    loginManager().third_bind(pay);  // what a guest buys must not be lost with the device
  else
    pay();
}
