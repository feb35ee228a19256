// The payment methods: Alipay, the App Store, WeChat, and those of the stores in
// sdk/res/stores.json.
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/file/Xml.h"
#include "module/config/config.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/network/NetworkHelper.h"
#include "module/sdk/pb/Cmd.h"
#include "module/sdk/util/HostCall.h"
#include "module/sdk/util/VQInterface.h"

namespace {

bool isAndroid() { return host().facts.platform == "android"; }

// The ampersand has to be replaced first: the replacements for the angle brackets contain one
// themselves and would otherwise be escaped twice.
std::string xmlEscaped(std::string text) {
  for (const auto& [plain, escaped] : {std::pair("&", "&amp;"), {"<", "&lt;"}, {">", "&gt;"}})
    text = replaceAll(text, plain, escaped);
  return text;
}

std::string xmlRecord(const Value& fields) {
  std::string xml = "<xml>";
  for (const Field& field : fields.fields()) {
    const std::string name(field.name);
    xml += "\n            <" + name + ">" + xmlEscaped(field.value.toText()) + "</" + name + ">";
  }
  return xml + "\n        </xml>";
}

// The channel, with its subchannel if there is one.
std::string channelPrefix() {
  // With the channel "abc" and the subchannel "7" the prefix is "abc-7_", without a subchannel
  // "abc_".
  const std::string subchannel = vqInterface().call("getSubChannelInfo").toText();
  return host().facts.channel + (subchannel.empty() ? "_" : "-" + subchannel + "_");
}

// Player and goods as a text. The payment service passes it on to the game server.
std::string orderText(const Value& facts) {
  // Player 12, thirdId "g6" and shopId 3 give "12_g6_3_". The last underscore is needed, since
  // payAlipay() puts the time directly behind it.
  std::string text;
  for (const char* field : {"playerId", "thirdId", "shopId"}) text += facts[field].toText() + "_";
  return text;
}

// The receipt is passed separately, because the two callers find it under different names:
// "receipt" after a purchase, "receipt_key" in the saved file.
void verify(const Value& purchase, const Value& receipt) {
  cmd("charge_ios_verify_receipt", {{"orderId", purchase["order"]},
                                    {"receipt", receipt},
                                    {"shopId", purchase["shopId"].toInt()}});
}

}  // namespace

// True only means that a payment was started, not that it succeeded. The index counts from 1, so 1
// selects PayWay[0]. Only Alipay uses the owner and calls done.
bool VQInterface::GamePay(int index, const Value& order, const Object* owner,
                          std::function<void()> done) {
  const Value& method = order["PayWay"][index - 1];
  // A missing method or a second tap within the pause is ignored without a tip. The steady clock
  // keeps the pause right even if the time of the device is changed.
  if (method.isNull() || steadySeconds() < nextPayment_) return false;
  Value facts = Value::record();
  facts.merge(method);
  facts.merge(roleFacts());
  call("setKeyValue", {{"key", "channel"}, {"value", host().facts.channel}});
  // The pause starts only after a successful start, so the player can try another method at once.
  // The tip appears for every refusal by pay(), also for goods that Alipay doesn't know.
  if (!pay(facts, owner, std::move(done))) {
    newTip("暂不支持此平台");
    return false;
  }
  constexpr double kMinRepeatSeconds = 2;  // seconds until the store's screen covers this one
  nextPayment_ = steadySeconds() + kMinRepeatSeconds;
  return true;
}

// The row whose label matches decides the way: one of the three fixed routes, or else the calls
// written in the row. The facts are a copy, since fields are added to them on the way.
bool VQInterface::pay(Value facts, const Object* owner, std::function<void()> done) {
  const Value store = payStore("label", facts["label"]);
  const std::string route = store["route"].toText();
  if (route == "weixin") return payWeixin(facts);
  if (route == "alipay") return payAlipay(store, std::move(facts), owner, std::move(done));
  if (route == "apple") return payApple(facts);
  if (!isAndroid() || !store.has("pay")) return false;
  // Prices are in hundredths of a yuan: 648 becomes 6.48.
  facts.set("yuan", facts["price"].toDouble() / 100);
  facts.set("appTitle", host().facts.appTitle);
  facts.set("orderText", orderText(facts));
  // Without "asks" and "order" the store needs no order from the game server, so it can be called
  // at once.
  if (!store.has("asks") && !store.has("order")) return callStore(store["pay"], facts).has_value();
  return payOrder(store, facts);
}

// Searches by the value of a field, not by the key of the row. Rows without "pay" and "route" are
// skipped, so a row that is only for login can have the same label. The first match wins.
const Value& VQInterface::payStore(std::string_view field, const Value& name) const {
  for (const auto& [key, store] : stores_.fields())
    if (store[field] == name && (store.has("pay") || store.has("route"))) return store;
  static const Value none;
  return none;
}

// --- Stores for which the game server creates the order ---

bool VQInterface::payOrder(const Value& store, const Value& facts) {
  // The host has to supply the parameters first. Its answer "a|b" becomes the list a, b, and only
  // then is the order created. True means here that the question was put to the host.
  if (store.has("asks"))
    return callStore(store["asks"], facts, this,
                     [=, this](const Value& answer) {
                       Value params = Value::list();
                       for (const std::string& field : split(answer.toText(), "|"))
                         params.push(field);
                       createOrder(store, facts, params);
                     })
        .has_value();
  Value params = Value::list();
  // Each word of the line stands for one parameter and is resolved with the facts. Double spaces
  // would give empty words, which are skipped.
  for (const std::string& argument : split(store["order"].toText(), " "))
    if (!argument.empty()) params.push(hostArgument(argument, facts));
  createOrder(store, facts, params);
  return true;
}

// Asks the game server for an order and calls the store's "pay" line when the reply arrives. The
// callback holds copies of the row and the facts, since the caller's are gone by then.
void VQInterface::createOrder(const Value& store, const Value& facts, const Value& params) {
  // A row can name its entry in ORDER_IDS with "orderId"; otherwise its label is used.
  const std::string id = store["orderId"].toText(store["label"].toText());
  const Value order{{"label", facts["label"]},
                    {"appId", config().services["ORDER_IDS"][id].toText()},
                    {"shopId", facts["shopId"]},
                    {"params", params}};
  cmd("third_order_create", order, this, [=](const Value& reply) {
    // GamePay() has already returned true by now, so a refusal ends the payment with a log entry
    // only.
    if (!reply["result"].toBool())
      return logWarn("the game server didn't create an order: %s", reply["msg"].toText().c_str());
    Value paymentFacts = facts;
    // With "renamed", the "pay" line can also use the reply's own field names. The list of
    // parameters is added in either case: its first entry becomes param1, the second param2.
    if (store["renamed"]) paymentFacts.merge(reply);
    for (size_t i = 0; i < reply["params"].size(); ++i)
      paymentFacts.set("param" + std::to_string(i + 1), reply["params"][i]);
    callStore(store["pay"], paymentFacts);
  });
}

// --- Alipay ---

bool VQInterface::payAlipay(const Value& store, Value facts, const Object* owner,
                            std::function<void()> done) {
  const bool hasGoodsId = !facts["thirdId"].toText().empty();  // identifies the goods at Alipay
  // Returns before anything is sent to the host. A row with its own channel works only on Android.
  if (!hasGoodsId || (!isAndroid() && store.has("channel"))) return false;
  if (isAndroid()) {
    // Has to happen before getPrice and before the amount in yuan is calculated, as both use the
    // reduced price: 600 with a discount of 100 is paid as 5.00.
    facts.set("price", facts["price"].toInt() - facts["discountPrice"].toInt());
    if (store.has("channel"))
      call("setKeyValue", {{"key", "specified_channel"}, {"value", store["channel"]}});
    call("getPrice", facts);
  }
  const double yuan = facts["price"].toDouble() / 100;
  const std::string channel = channelPrefix();
  const std::string goodsText = orderText(facts);
  // The seconds tell repeated orders for the same goods apart, for example "12_g6_3_1900000000".
  const std::string tradeNo = goodsText + std::to_string(wallMillis() / 1000);
  facts.set("yuan", yuan);
  facts.set("yuanCent", textf("%.2f", yuan));
  facts.set("tradeNo", tradeNo);
  facts.set("attach", channel + tradeNo);
  // An ID from the host has priority over the one in the configuration.
  facts.set("transfer", channel + goodsText +
                            tryCall("getAliID").value_or(config().services["ALI_ID"]).toText());
  // The host's answer isn't looked at, so done() doesn't tell whether the player has paid. It may
  // be empty.
  return tryCall("doAliPay", facts, owner,
                 [done = std::move(done)](const Value&) {
                   if (done) done();
                 })
      .has_value();
}

// --- App Store ---

bool VQInterface::payApple(const Value& method) {
  // The purchase is only reported here. The receipt goes to the game server through verify().
  return tryCall("doApplePay", method, this,
                 [](const Value& purchase) { verify(purchase, purchase["receipt"]); })
      .has_value();
}

void VQInterface::verfiyReceiptAgain() {
  tryCall("verfiyReceiptAgain", roleFacts(), this, [](const Value& path) {
    // The file is a property list. Each receipt is a <dict> in which every key precedes its value.
    for (const std::string& entry : split(files().read(path.toText()).value_or(""), "<dict>")) {
      Value receipt = Value::record();
      std::string key;
      // split() has removed the opening tag, so it is put back for the parser. A leaf called "key"
      // sets the name for the leaf after it: "order" followed by 55 gives the field order = 55.
      for (const Value& leaf : xmlLeaves("<dict>" + entry))
        leaf["name"] == "key" ? void(key = leaf["text"].toText()) : receipt.set(key, leaf["text"]);
      // Skips pieces without an order, such as the head of the file before the first record.
      if (receipt["order"]) verify(receipt, receipt["receipt_key"]);
    }
  });
}

// --- WeChat ---

std::string VQInterface::getWXAppID() {
  return tryCall("getWXAPPID").value_or(config().services["WX_APP_ID"]).toText();
}

// Only requests an order. WeChat itself is opened by WXgetPayOrder(), once it is given that order.
bool VQInterface::payWeixin(const Value& method) {
  if (!isAndroid() && host().facts.platform != "ios") return false;
  call("getPrice", method);
  Value order{{"shopId", method["shopId"]}, {"label", method["label"]}};
  if (!method["wxwbAppId"].toText().empty()) order.set("webAppId", method["wxwbAppId"]);
  cmd("charge_order_sigin", order);
  return true;
}

void VQInterface::WXgetPayOrder(const Value& order) {
  // Despite the field's name, 1 is the value with which the payment goes on.
  if (order["failId"] != 1) return;
  Value extraFields = Value::record();
  // The two lists belong together by position: "wxTradeType" at 0 in keyName has its value at 0 in
  // keyValue. The shorter list sets the limit, so a name without a value is dropped.
  for (size_t i = 0; i < std::min(order["keyName"].size(), order["keyValue"].size()); ++i)
    extraFields.set(order["keyName"][i].toText(), order["keyValue"][i]);
  // The signature comes with the order and covers the other parameters, as WeChat requires. A
  // value that is changed here would make WeChat refuse the request.
  const Value record{{"appid", order["appId"]},
                     {"attach", extraFields["wxAttach"]},
                     {"body", order["shopName"]},
                     {"mch_id", order["mchid"]},
                     {"nonce_str", extraFields["wxNonceStr"]},
                     {"notify_url", order["notifyUrl"]},
                     {"out_trade_no", order["tradeNo"]},
                     {"spbill_create_ip", order["createIp"]},
                     {"total_fee", order["fee"]},
                     {"trade_type", extraFields["wxTradeType"]},
                     {"sign", order["sign"]}};
  const bool isWebPayment = extraFields["wxTradeType"] == "MWEB";
  networkHelper().post(
      config().services["WX_PAY"].toText() + "/pay/unifiedorder", xmlRecord(record), this,
      [=, this](const std::optional<std::string>& body) {
        // After a failed request there is no body. The record then stays empty, and the check
        // below ends the payment.
        Value reply = Value::record();
        for (const Value& leaf : xmlLeaves(body.value_or("")))
          reply.set(leaf["name"].toText(), leaf["text"]);
        // For WeChat, "return_code" only says that the request was understood. An order that was
        // refused for another reason has no prepay_id, so both are checked.
        if (reply["return_code"] != "SUCCESS" || !reply["prepay_id"]) return;
        const Value payment{{"prepayId", reply["prepay_id"]}, {"location", reply["mweb_url"]}};
        // The trade type matters only on Android, where a payment in the browser has its own
        // method.
        const char* operation = !isAndroid() ? "doIOSPay" : isWebPayment ? "doWXWapPay" : "doWXPay";
        tryCall(operation, payment, this, [](const Value&) {});
      });
}
