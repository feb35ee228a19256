#include "module/hall2/script/managers/PayWayManager.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Json.h"
#include "engine/file/UserDefault.h"
#include "engine/net/Http.h"
#include "engine/scene/Director.h"
#include "host/Host.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/managers/Identity.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/public/script/component/Waiting.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/network/ServerConfigManager.h"
#include "module/sdk/pb/Ask.h"
#include "module/sdk/pb/Cmd.h"
#include "module/sdk/pb/ConnectManager.h"
#include "module/sdk/util/VQInterface.h"

namespace {

constexpr const char *kFailedText = "请求失败，请稍后重试",
                     *kUnfinishedOrderText = "订单处理中，请稍候";
constexpr const char* kUnconfirmedText =
    "商店没有确认订单。如果您已完成支付，商品稍后会发放，请勿重复购买。";

// The methods that work here, each once, in the server's order. Alipay may also offer credit.
Value supportedMethods(const Value& offeredMethods, const Value& shopId) {
  std::vector<Value> methods;
  Value creditMethod;
  for (Value method : offeredMethods) {
    const std::string offeredMethodId = method["label"].toText();
    const Value methodId = vqInterface().payMethodLabel(offeredMethodId);
    if (methodId == "") logWarn("unknown payment method \"%s\"", offeredMethodId.c_str());
    const auto hasSameId = [&](const Value& supportedMethod) {
      return supportedMethod["label"] == methodId;
    };
    if (methodId == "" || std::ranges::any_of(methods, hasSameId)) continue;
    method.set("label", methodId);
    method.set("shopId", shopId);
    methods.push_back(method);
    if (methodId != "zhifubao" || !vqInterface().call("isSuppprtPcredit").toBool()) continue;
    creditMethod = method;
    creditMethod.set("label", "huabei");
  }
  if (creditMethod) methods.push_back(creditMethod);
  return methods;
}

// Desktop computers have no store for apps. The configuration can name a server for orders instead,
// as that of the test servers does. The goods arrive as after every purchase.
std::string desktopStoreUrl() {
  const std::string& platform = host().facts.platform;
  if (platform == "android" || platform == "ios") return "";
  const std::string url = serverConfig().text("desk_store_url");
  if (url.empty()) logWarn("no order, since the configuration has no desk_store_url");
  return url;
}

// True if the store hasn't taken the order. After any other failure it may have taken it.
bool isRefused(const HttpReply& reply) {
  constexpr int kTimeoutStatus = 408, kTooManyRequestsStatus = 429;
  const int status = reply.status;
  return !reply.requestMayHaveArrived ||
         (status / 100 == 4 && status != kTimeoutStatus && status != kTooManyRequestsStatus);
}

// The setting with the player's last order that a store may have taken but not delivered. It is
// saved in a file, since the player may have to leave the game to pay.
std::string orderKey() { return "order_" + std::to_string(data().player.getPlayerId()); }

// How many seconds ago that order was made; empty if there is none.
std::optional<double> unfinishedOrderAgeSeconds() {
  constexpr double kMaxPaySeconds = 7200;  // paying in a phone's store may take as long
  const auto shopIdAndTime = split(userDefault().getString(orderKey()), " ");
  if (shopIdAndTime.size() != 2) return {};
  const double ageSeconds = std::abs(double(wallMillis()) / 1000 - toNumber(shopIdAndTime[1]));
  return ageSeconds < kMaxPaySeconds ? std::optional(ageSeconds) : std::nullopt;
}

}  // namespace

PayWayManager::PayWayManager() {
  vqInterface().orderRefused.connect(this, [this] { endOrder(); });
}

void PayWayManager::initConfig(int shopId, const Value& cartContents) {
  constexpr double kReplyTimeout = 10;  // seconds; then the player can do something else
  requestedGoods_ = {{"shopId", shopId}};
  scheduler().cancel(replyTimer_);
  replyTimer_ = scheduler().after(this, kReplyTimeout, [this] {
    requestedGoods_ = {};
    runWhenLoggedIn([] { newTip(kFailedText); });
  });
  Value requestFields = requestedGoods_;
  if (!cartContents.isNull()) requestFields.set("happyPurchase", cartContents);
  cmd("game_shop_search", requestFields);
  Node& blocker = blockScreen(*director().getRunningScene(), 0.4);
  blocker.scheduleUpdate([this, &blocker](double) {
    if (requestedGoods_.isNull() || !connectManager().isConnect()) blocker.removeFromParent();
  });
}

void PayWayManager::MsgData(const Value& reply) {
  const Value& offeredShopId = reply["shops"][0]["shopId"];  // not every server sends it
  const bool isForOtherGoods = offeredShopId.toInt() && offeredShopId != requestedGoods_["shopId"];
  if (requestedGoods_.isNull() || isForOtherGoods) return;
  scheduler().cancel(replyTimer_);
  askIdentityIfRequested(
      reply, this, [this, reply, order = std::exchange(requestedGoods_, {})](bool canContinue) {
        if (canContinue && checkReply("game_shop_search", reply))
          chooseMethod(order, reply["shops"]);
      });
}

void PayWayManager::chooseMethod(Value order, const Value& offeredMethods) {
  const Value methods = supportedMethods(offeredMethods, order["shopId"]);
  if (methods.empty()) return newTip(offeredMethods.empty() ? "未配置对应支付" : "本地未配置支付");
  order.set("PayWay", methods);
  if (methods.size() > 1) {
    hall().addView("PaySelectView", order);
    return;
  }
  const auto payWithFirstMethod = [this, order] {
    if (requestedGoods_.isNull()) pay(1, order);  // otherwise the player has tapped again
  };
  if (loginManager().isneedthird_bind())  // a guest's goods must not be lost with the device
    loginManager().third_bind(payWithFirstMethod);
  else
    payWithFirstMethod();
}

void PayWayManager::pay(int methodNumber, const Value& order, const Object* callbackOwner,
                        std::function<void()> done) {
  constexpr double kMaxDeliverySeconds = 180;  // normally the goods arrive earlier
  const std::string storeUrl = desktopStoreUrl();
  const auto orderAgeSeconds = unfinishedOrderAgeSeconds();
  if (!storeUrl.empty() && orderAgeSeconds) {
    warningScene_ = {};
    return *orderAgeSeconds < kMaxDeliverySeconds ? newTip(kUnfinishedOrderText)
                                                  : warnOfUnfinishedOrder();
  }
  if (storeUrl.empty() &&
      !vqInterface().GamePay(methodNumber, order, callbackOwner, std::move(done)))
    return;
  const int64_t shopId = order["shopId"].toInt();
  scheduler().cancel(warningTimer_);  // for the previous order
  warningScene_ = {};
  userDefault().set(orderKey(), textf("%d %.0f", int(shopId), double(wallMillis()) / 1000));
  if (!storeUrl.empty())
    sendToDesktopStore(storeUrl, shopId, order["PayWay"][methodNumber - 1]["label"]);
}

void PayWayManager::endOrder(int64_t shopId) {
  // If the player has tapped again before the goods arrived, cancels that purchase: he doesn't want
  // to pay twice.
  if (shopId && requestedGoods_["shopId"] == shopId) {
    requestedGoods_ = {};
    scheduler().cancel(replyTimer_);
  }
  const std::string savedOrder = userDefault().getString(orderKey());
  if (shopId && !savedOrder.starts_with(std::to_string(shopId) + " ")) return;
  userDefault().remove(orderKey());
  if (shopId) vqInterface().cancelPayment();
}

void PayWayManager::sendToDesktopStore(const std::string& storeUrl, int64_t shopId,
                                       const Value& methodId) {
  constexpr double kTipDelay = 1;  // seconds; most goods arrive earlier
  const std::string key = orderKey(), savedOrder = userDefault().getString(key);
  const auto isOrderUnfinished = [=] { return userDefault().getString(key) == savedOrder; };
  const auto showIfOrderUnfinished = [=](const std::function<void()>& show) {
    if (isOrderUnfinished() && key == orderKey())
      show();  // only if the same player is still logged in
  };
  const TimerId tipTimer = scheduler().after(
      this, kTipDelay, [=] { showIfOrderUnfinished([] { newTip(kUnfinishedOrderText); }); });
  const Value orderFields{
      {"playerId", data().player.getPlayerId()}, {"shopId", shopId}, {"label", methodId}};
  http().send({.url = storeUrl, .method = HttpMethod::Post, .body = toJson(orderFields)}, this,
              [=](const HttpReply& reply) {
                // After a success, the goods follow or are here.
                if (reply.status / 100 == 2 || !isOrderUnfinished()) return;
                logWarn("the store didn't confirm an order: %s", reply.failureReason().c_str());
                scheduler().cancel(tipTimer);
                if (!isRefused(reply))
                  return showIfOrderUnfinished([] {
                    newDialog(kUnconfirmedText, [] {});  // a tap next to it doesn't close it
                  });
                showIfOrderUnfinished([] { newTip(kFailedText); });
                userDefault().remove(key);
              });
}

// The server reports a purchase only once. A player who was offline may have missed that, and
// should not pay twice by mistake. After reading the warning he can buy again. If the screen
// changes, the message box closes with it, so the next screen shows it again.
void PayWayManager::warnOfUnfinishedOrder() {
  if (!unfinishedOrderAgeSeconds()) return;
  hall().removeView("PaySelectView");
  scheduler().cancel(warningTimer_);
  warningTimer_ = scheduler().every(this, 1, [this] {
    if (!unfinishedOrderAgeSeconds()) return scheduler().cancel(warningTimer_);
    Scene* scene = director().getRunningScene();
    if (loginManager().state() != LoginManager::State::Succ || warningScene_.get() == scene) return;
    warningScene_ = Weak<Scene>(scene);
    newDialog("如果您已完成支付，商品会直接发放。请先查看金币、背包和邮件，以免重复购买。", [this] {
      endOrder();
      scheduler().cancel(warningTimer_);
    });
  });
}

void payShopGoods(int shopId, const Value& cartContents) {
  if (shopId) payWayManager().initConfig(shopId, cartContents);
}
