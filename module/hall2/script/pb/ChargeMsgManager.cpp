/*
 * Turns store purchases and order requests into messages to the server, and books goods once they
 * are paid. A sale that the host reports becomes a verify request, and the server's closing
 * message then lets the store finish the purchase. Paid goods take a separate path:
 * charge_notify() ends the pending order, updates the shop data, informs the running game where it
 * is concerned, and shows the delivery.
 */
#include "module/hall2/script/pb/ChargeMsgManager.h"

#include "engine/core/Clock.h"
#include "engine/file/Files.h"
#include "engine/file/UserDefault.h"
#include "host/Host.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/GoodsGroup.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/managers/PayWayManager.h"
#include "module/hall2/script/managers/ShowAwardData.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/pb/Cmd.h"
#include "module/sdk/util/VQInterface.h"

namespace {

// A store's SDK has sold something: signature||purchase. The purchase may contain "||" too.
void verifyPurchase(const std::string& signedPurchase) {
  // Only the first "||" splits the text: "sig||a||b" gives the signature "sig" and the purchase
  // "a||b". Without a separator, find() returns npos and the whole text becomes the signature.
  const size_t separator = signedPurchase.find("||");
  Value token{{"inAppDataSignature", signedPurchase.substr(0, separator)}};
  if (separator != signedPurchase.npos)
    token.set("inAppPurchaseData", signedPurchase.substr(separator + 2));
  cmd("charge_huaw_order_verify_token", token);
}

}  // namespace

ChargeMsgManager::ChargeMsgManager() : BaseMsg("hall2/res/pb/PBCharge.pb") {
  // An empty optional stops the request when the label, the shop id or the app id is missing. A
  // webAppId from the caller takes precedence and marks the order as a web order.
  setRequestBuilder("charge_order_sigin", [](const Value& arguments) -> std::optional<Value> {
    const bool isWeb = arguments.has("webAppId");
    const std::string appId = isWeb ? arguments["webAppId"].toText() : vqInterface().getWXAppID();
    if (!arguments.has("label") || !arguments.has("shopId") || appId.empty()) return {};
    return Value{{"shopId", arguments["shopId"]},
                 {"label", arguments["label"]},
                 {"appId", appId},
                 {"isWeb", isWeb}};
  });
  preventRepeats("charge_order_sigin");
  // Without purchase data this returns an empty record, which is still a value, unlike the empty
  // optional above.
  setRequestBuilder("charge_huaw_order_verify_token", [](const Value& arguments) {
    return arguments.has("inAppPurchaseData") ? arguments : Value::record();
  });
  resendUntilAnswered("charge_ios_verify_receipt", "charge_ios_verify_receipt_delete", "orderId");
  resendUntilAnswered("charge_huaw_order_verify_token", "charge_huaw_order_finish",
                      "inAppPurchaseData");
  host().call("G_HuaweiConsumePurchase", {}, this,
              [](const Value& text) { verifyPurchase(text.toText()); });

  on("charge_ios_verify_receipt_delete", [](const Value& reply) {
    vqInterface().call("iapComplate", reply);
    userDefault().remove("orderBuyer_" + reply["orderId"].toText());  // see verifyReceipt()
  });
  // The store's purchase is consumed only after the server's message. Until then it stays open in
  // the store.
  on("charge_huaw_order_finish", [](const Value& reply) {
    vqInterface().call("huawei_consumePurchase", {{"purchaseData", reply["inAppPurchaseData"]}});
  });
  on("charge_day_gift_info", [](const Value& reply) {
    if (reply.has("dayGift")) data().shop.setDayGiftState(reply["dayGift"]);
  });
  on("charge_notify", [this](const Value& notice) { charge_notify(notice); });
}

// The pending order is ended before shopId is checked, so a notice with shopId 0 ends it too, but
// books and reports no goods.
void ChargeMsgManager::charge_notify(const Value& notice) {
  const int shopId = int(notice["shopId"].toInt());
  const int goodsGroup = data().csv.getGroupTypeByShopId(shopId);
  payWayManager().endOrder(shopId);
  if (shopId) {
    data().shop.goodsPaid(notice, goodsGroup);
    const Value& price = notice.has("moneyCent") ? notice["moneyCent"]
                                                 : data().csv.getGameShopByShopId(shopId)["price"];
    if (price.toInt() > 0) vqInterface().report("purchase", {{"price", price}});
  }

  const Value rules = files().readJson("hall2/res/pay/goods.json");
  const bool hasTickets = rules["tickets"].contains(shopId) && !notice["fishTickets"].empty();
  // A paid custom gift is used up, so its record is cleared and its button switched off.
  if (goodsGroup == GoodsGroup::CustomGift) {
    data().player.setPlayer({{"customGift", {}}});
    data().switches.updateStateByKey("btnMakeGift", false);
  }
  if (hasTickets || goodsGroup == GoodsGroup::CustomGift || rules["room"].contains(shopId))
    vqsdk().sendToGame("charge_notify", notice);
  constexpr double kMaxDeliverySeconds = 30;  // totals since then may already include the goods
  // Handled at steady second 1000, the notice sets this time to 970. It is set before the delivery
  // is shown.
  pbManager().setRequestSentAt(steadySeconds() - kMaxDeliverySeconds);
  // With tickets the notice has already gone to the game above, so no window opens here.
  if (!hasTickets) itemDelivery().showView(notice);
}
