// The payment methods: Alipay, the App Store, WeChat, and those of the stores in
// sdk/res/stores.json.
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/file/UserDefault.h"
#include "engine/file/Xml.h"
#include "module/config/config.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/network/NetworkHelper.h"
#include "module/sdk/pb/Cmd.h"
#include "module/sdk/pb/PBManager.h"
#include "module/sdk/util/HostCall.h"
#include "module/sdk/util/VQInterface.h"

namespace {

bool isAndroid() { return host().facts.platform == "android"; }

std::string xmlEscaped(std::string text) {
  for (const auto& [plain, escaped] : {std::pair("&", "&amp;"), {"<", "&lt;"}, {">", "&gt;"}})
    text = replaceAll(text, plain, escaped);
  return text;
}

std::string xmlRecord(const Value& record) {
  std::string xml = "<xml>";
  for (const Field& field : record.fields()) {
    const std::string name(field.name);
    xml += "\n            <" + name + ">" + xmlEscaped(field.value.toText()) + "</" + name + ">";
  }
  return xml + "\n        </xml>";
}

// The channel, with its subchannel if there is one.
std::string channelPrefix() {
  const std::string subchannel = vqInterface().call("getSubChannelInfo").toText();
  return host().facts.channel + (subchannel.empty() ? "_" : "-" + subchannel + "_");
}

// Player and goods as a text. The payment service passes it on to the game server.
std::string orderText(const Value& paymentFacts) {
  std::string text;
  for (const char* field : {"playerId", "thirdId", "shopId"})
    text += paymentFacts[field].toText() + "_";
  return text;
}

// The setting with the last player who wanted to buy these goods in the App Store. With a player's
// id, it is the time when he last wanted to, until he has got them.
std::string goodsBuyerKey(const Value& shopId, const std::string& playerId = "") {
  return "goodsBuyer_" + shopId.toText() + "_" + playerId;
}

// The App Store may take long, for example until a parent agrees. By then, another player may be
// logged in. So this sends a receipt only if its buyer is logged in. Otherwise the host keeps it
// until verfiyReceiptAgain() finds it after the buyer's login.
//
// The store doesn't name the buyer. He is the player who was logged in when the receipt arrived, if
// he has started such a purchase. Otherwise he is the last player who has.
void verifyReceipt(const Value& purchase, const Value& receipt, const std::string& recipient) {
  if (recipient == "0") return;  // no player is logged in
  const Value& shopId = purchase["shopId"];
  const std::string orderKey = "orderBuyer_" + purchase["order"].toText();
  std::string buyer = userDefault().getString(orderKey);
  if (buyer.empty()) {
    // Parents have a day to agree. An older purchase was cancelled, which the store doesn't report.
    const bool hasStarted =
        wallMillis() - userDefault().getInteger(goodsBuyerKey(shopId, recipient)) < kMillisPerDay;
    buyer = hasStarted ? recipient : userDefault().getString(goodsBuyerKey(shopId), recipient);
    userDefault().set(orderKey, buyer);  // another player may try to buy the same goods later
    userDefault().remove(goodsBuyerKey(shopId, buyer));
  }
  if (playerAndChannelFacts()["playerId"].toText() != buyer) return;
  cmd("charge_ios_verify_receipt", {{"orderId", purchase["order"]},
                                    {"receipt", receipt},
                                    {"shopId", purchase["shopId"].toInt()}});
}

// The file is a property list. Each receipt is a <dict> in which every key precedes its value.
void verifySavedReceipts(const std::string& path, const std::string& recipient) {
  for (const std::string& entry : split(files().read(path).value_or(""), "<dict>")) {
    Value purchase = Value::record();
    std::string key;
    for (const Value& leaf : xmlLeaves("<dict>" + entry))
      if (leaf["name"] == "key")
        key = leaf["text"].toText();
      else
        purchase.set(key, leaf["text"]);
    if (purchase["order"]) verifyReceipt(purchase, purchase["receipt_key"], recipient);
  }
}

}  // namespace

bool VQInterface::GamePay(int methodNumber, const Value& order, const Object* owner,
                          std::function<void()> done) {
  const Value& method = order["PayWay"][methodNumber - 1];
  if (method.isNull() || steadySeconds() < nextPaymentAt_) return false;
  Value paymentFacts = Value::record();
  paymentFacts.merge(method);
  paymentFacts.merge(playerAndChannelFacts());
  call("setKeyValue", {{"key", "channel"}, {"value", host().facts.channel}});
  const Ref<Payment> previousPayment = std::exchange(payment_, make<Payment>());
  const bool isAvailable = pay(paymentFacts, owner, std::move(done));
  if (!isAvailable) newTip("暂不支持此平台");
  if (!isAvailable || !payment_) {  // cancelIfOtherOrderPending() has cancelled it
    payment_ = previousPayment;
    return false;
  }
  constexpr double kMinRepeatSeconds = 2;  // by then, the store's screen covers this one
  nextPaymentAt_ = steadySeconds() + kMinRepeatSeconds;
  return true;
}

bool VQInterface::pay(Value paymentFacts, const Object* owner, std::function<void()> done) {
  const Value store = findPayMethod("label", paymentFacts["label"]);
  const std::string route = store["route"].toText();
  if (route == "weixin") return payWeixin(paymentFacts);
  if (route == "alipay") return payAlipay(store, std::move(paymentFacts), owner, std::move(done));
  if (route == "apple") return payApple(paymentFacts);
  if (!isAndroid() || !store.has("pay")) return false;
  paymentFacts.set("yuan", paymentFacts["price"].toDouble() / 100);
  paymentFacts.set("appTitle", host().facts.appTitle);
  paymentFacts.set("orderText", orderText(paymentFacts));
  if (!store.has("asks") && !store.has("order"))
    return callStore(store["pay"], paymentFacts).has_value();
  return payWithServerOrder(store, paymentFacts);
}

const Value& VQInterface::findPayMethod(std::string_view field, const Value& name) const {
  for (const auto& [key, store] : stores_.fields())
    if (store[field] == name && (store.has("pay") || store.has("route"))) return store;
  static const Value none;
  return none;
}

// --- Stores for which the game server creates the order ---

bool VQInterface::payWithServerOrder(const Value& store, const Value& paymentFacts) {
  if (store.has("asks")) {
    if (cancelIfOtherOrderPending("third_order_create")) return true;  // the store is available
    return callStore(store["asks"], paymentFacts, payment_.get(),
                     [=, this](const Value& answer) {
                       payment_ = make<Payment>();  // a second answer would create another order
                       Value params = Value::list();
                       for (const std::string& param : split(answer.toText(), "|"))
                         params.push(param);
                       createOrder(store, paymentFacts, params);
                     })
        .has_value();
  }
  Value params = Value::list();
  for (const std::string& argument : split(store["order"].toText(), " "))
    if (!argument.empty()) params.push(hostArgument(argument, paymentFacts));
  createOrder(store, paymentFacts, params);
  return true;
}

void VQInterface::createOrder(const Value& store, const Value& paymentFacts, const Value& params) {
  const std::string appIdKey = store["orderId"].toText(store["label"].toText());
  const Value order{{"label", paymentFacts["label"]},
                    {"appId", config().externalServices["ORDER_IDS"][appIdKey].toText()},
                    {"shopId", paymentFacts["shopId"]},
                    {"params", params}};
  if (cancelIfOtherOrderPending("third_order_create", order)) return;
  cmd("third_order_create", order, payment_.get(), [=, this](const Value& reply) {
    if (!reply["result"].toBool()) {
      logWarn("the game server didn't create an order: %s", reply["msg"].toText().c_str());
      return orderRefused();
    }
    Value completeFacts = paymentFacts;
    // For these stores, the name and price of the goods come from the created order.
    if (store["renamed"]) completeFacts.merge(reply);
    for (size_t i = 0; i < reply["params"].size(); ++i)
      completeFacts.set("param" + std::to_string(i + 1), reply["params"][i]);
    callStore(store["pay"], completeFacts);
  });
}

// The reply doesn't say what was ordered. So while another order waits for its reply, this cancels
// the payment, and the player can try again later. By default, any pending order is another one.
bool VQInterface::cancelIfOtherOrderPending(std::string_view request, const Value& order) {
  if (!pbManager().managerOf(request).isOtherPending(request, order)) return false;
  newTip("网络较慢，请稍候...");
  cancelPayment();
  return true;
}

// --- Alipay ---

bool VQInterface::payAlipay(const Value& store, Value paymentFacts, const Object* owner,
                            std::function<void()> done) {
  // Identifies the goods at Alipay.
  const bool hasGoodsId = !paymentFacts["thirdId"].toText().empty();
  if (!hasGoodsId || (!isAndroid() && store.has("channel"))) return false;
  if (isAndroid()) {
    paymentFacts.set("price",
                     paymentFacts["price"].toInt() - paymentFacts["discountPrice"].toInt());
    if (store.has("channel"))
      call("setKeyValue", {{"key", "specified_channel"}, {"value", store["channel"]}});
    call("getPrice", paymentFacts);
  }
  const double yuan = paymentFacts["price"].toDouble() / 100;
  const std::string channel = channelPrefix();
  const std::string playerAndGoods = orderText(paymentFacts);
  const std::string tradeNo = playerAndGoods + std::to_string(wallMillis() / 1000);
  paymentFacts.set("yuan", yuan);
  paymentFacts.set("yuanCent", textf("%.2f", yuan));
  paymentFacts.set("tradeNo", tradeNo);
  paymentFacts.set("attach", channel + tradeNo);
  paymentFacts.set("transfer",
                   channel + playerAndGoods +
                       tryCall("getAliID").value_or(config().externalServices["ALI_ID"]).toText());
  return tryCall("doAliPay", paymentFacts, owner,
                 [done = std::move(done)](const Value&) {
                   if (done) done();
                 })
      .has_value();
}

// --- App Store ---

bool VQInterface::payApple(const Value& paymentFacts) {
  const std::string player = paymentFacts["playerId"].toText();
  userDefault().set(goodsBuyerKey(paymentFacts["shopId"]), player);
  userDefault().set(goodsBuyerKey(paymentFacts["shopId"], player), wallMillis());
  return tryCall("doApplePay", paymentFacts, this,
                 [](const Value& purchase) {
                   verifyReceipt(purchase, purchase["receipt"],
                                 playerAndChannelFacts()["playerId"].toText());
                 })
      .has_value();
}

// The host saves a receipt for the player who is logged in when it arrives. This may be another one
// than the buyer, so this reads the receipts of all players.
void VQInterface::verfiyReceiptAgain() {
  if (host().facts.platform != "ios") return;
  constexpr const char* kPlayersKey = "appStorePlayers";
  const std::string currentPlayer = playerAndChannelFacts()["playerId"].toText();
  std::string players = userDefault().getString(kPlayersKey);
  if (!std::ranges::count(split(players, " "), currentPlayer))
    userDefault().set(kPlayersKey, players += currentPlayer + " ");
  for (const std::string& player : split(players, " "))
    if (!player.empty())
      tryCall("verfiyReceiptAgain", {{"playerId", player}}, this,
              [player](const Value& path) { verifySavedReceipts(path.toText(), player); });
}

// --- WeChat ---

std::string VQInterface::getWXAppID() {
  return tryCall("getWXAPPID").value_or(config().externalServices["WX_APP_ID"]).toText();
}

bool VQInterface::payWeixin(const Value& paymentFacts) {
  if (!isAndroid() && host().facts.platform != "ios") return false;
  const std::string webAppId = paymentFacts["wxwbAppId"].toText();
  if (webAppId.empty() && getWXAppID().empty()) {
    logWarn("no WeChat payment, since the settings have no WX_APP_ID");
    return false;
  }
  call("getPrice", paymentFacts);
  Value order{{"shopId", paymentFacts["shopId"]}, {"label", paymentFacts["label"]}};
  if (!webAppId.empty()) order.set("webAppId", webAppId);
  if (!cancelIfOtherOrderPending("charge_order_sigin", order))
    cmd("charge_order_sigin", order, payment_.get(),
        [this](const Value& reply) { WXgetPayOrder(reply); });
  return true;
}

void VQInterface::WXgetPayOrder(const Value& signedOrder) {
  if (signedOrder["failId"] != 1) return orderRefused();  // 1 means that the order was signed
  Value extraFields = Value::record();
  for (size_t i = 0; i < std::min(signedOrder["keyName"].size(), signedOrder["keyValue"].size());
       ++i)
    extraFields.set(signedOrder["keyName"][i].toText(), signedOrder["keyValue"][i]);
  const Value unifiedOrder{{"appid", signedOrder["appId"]},
                           {"attach", extraFields["wxAttach"]},
                           {"body", signedOrder["shopName"]},
                           {"mch_id", signedOrder["mchid"]},
                           {"nonce_str", extraFields["wxNonceStr"]},
                           {"notify_url", signedOrder["notifyUrl"]},
                           {"out_trade_no", signedOrder["tradeNo"]},
                           {"spbill_create_ip", signedOrder["createIp"]},
                           {"total_fee", signedOrder["fee"]},
                           {"trade_type", extraFields["wxTradeType"]},
                           {"sign", signedOrder["sign"]}};
  const bool isWebPayment = extraFields["wxTradeType"] == "MWEB";
  networkHelper().post(
      config().externalServices["WX_PAY"].toText() + "/pay/unifiedorder", xmlRecord(unifiedOrder),
      payment_.get(), [=, this](const std::optional<std::string>& body) {
        Value reply = Value::record();
        for (const Value& leaf : xmlLeaves(body.value_or("")))
          reply.set(leaf["name"].toText(), leaf["text"]);
        if (reply["return_code"] != "SUCCESS" || !reply["prepay_id"]) return;
        const Value payment{{"prepayId", reply["prepay_id"]}, {"location", reply["mweb_url"]}};
        const char* operation = !isAndroid() ? "doIOSPay" : isWebPayment ? "doWXWapPay" : "doWXPay";
        tryCall(operation, payment, this, [](const Value&) {});
      });
}
