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
#include "module/hall2/script/component/HeldPrizes.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/managers/Identity.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/public/script/component/Waiting.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/network/ServerConfigManager.h"
#include "module/sdk/pb/Ask.h"
#include "module/sdk/pb/Cmd.h"
#include "module/sdk/util/VQInterface.h"

namespace {

constexpr const char *kFailed = "请求失败，请稍后重试", *kUnderWay = "订单处理中，请稍候";
constexpr const char* kUnconfirmed =
    "商店没有确认订单。如果您已完成支付，商品稍后会发放，请勿重复购买。";

// The methods that work here, each once, in the server's order. Alipay may also offer credit.
Value supportedMethods(const Value& offers, const Value& shopId) {
  std::vector<Value> methods;
  Value credit;
  for (Value method : offers) {
    const std::string offered = method["label"].toText();
    const Value label = vqInterface().payLabel(offered);
    if (label == "") logWarn("unknown payment method \"%s\"", offered.c_str());
    const auto isSame = [&](const Value& other) { return other["label"] == label; };
    if (label == "" || std::ranges::any_of(methods, isSame)) continue;
    method.set("label", label);
    method.set("shopId", shopId);
    methods.push_back(method);
    if (label != "zhifubao" || !vqInterface().call("isSuppprtPcredit").toBool()) continue;
    credit = method;
    credit.set("label", "huabei");
  }
  if (credit) methods.push_back(credit);
  return methods;
}

// Desktop computers have no store for apps. The configuration can name a server for orders instead,
// as that of the test servers does. The goods arrive as after every purchase.
std::string desktopStoreUrl() {
  const std::string& platform = host().facts.platform;
  const bool isPhone = platform == "android" || platform == "ios";
  return isPhone ? "" : serverConfig().text("desk_store_url");
}

// True if the store hasn't taken the order. After any other failure it may have taken it.
bool isRefused(const HttpReply& reply) {
  constexpr int kTimeout = 408, kTooManyRequests = 429;
  const int status = reply.status;
  return !reply.mayHaveArrived ||
         (status / 100 == 4 && status != kTimeout && status != kTooManyRequests);
}

// The setting with the player's last order that a store may have taken but not delivered. It is
// saved in a file, since the player may have to leave the game to pay.
std::string orderKey() { return "order_" + std::to_string(data().player.getPlayerId()); }

// How many seconds ago that order was made; empty if there is none.
std::optional<double> openOrderAge() {
  constexpr double kMaxPaySeconds = 7200;  // paying in a phone's store may take as long
  const auto order = split(userDefault().getString(orderKey()), " ");
  if (order.size() != 2) return {};
  const double seconds = std::abs(double(wallMillis()) / 1000 - toNumber(order[1]));
  return seconds < kMaxPaySeconds ? std::optional(seconds) : std::nullopt;
}

}  // namespace

void PayWayManager::initConfig(int shopId, const Value& happyPurchase) {
  constexpr double kReplyTimeout = 10;  // seconds; then the player can do something else
  requestedGoods_ = {{"shopId", shopId}};
  scheduler().cancel(replyTimer_);
  replyTimer_ = scheduler().after(this, kReplyTimeout, [this] {
    requestedGoods_ = {};
    runWhenLoggedIn([] { newTip(kFailed); });
  });
  Value request = requestedGoods_;
  if (!happyPurchase.isNull()) request.set("happyPurchase", happyPurchase);
  cmd("game_shop_search", request);
  Node& blocker = blockScreen(*director().getRunningScene(), 0.4);
  blocker.scheduleUpdate([this, &blocker](double) {
    if (requestedGoods_.isNull()) blocker.removeFromParent();
  });
}

void PayWayManager::MsgData(const Value& reply) {
  const Value& offeredShopId = reply["shops"][0]["shopId"];  // not every server sends it
  const bool isForOtherGoods = offeredShopId.toInt() && offeredShopId != requestedGoods_["shopId"];
  if (requestedGoods_.isNull() || isForOtherGoods) return;
  scheduler().cancel(replyTimer_);
  askIdentity(reply, this,
              [this, reply, order = std::exchange(requestedGoods_, {})](bool canContinue) {
                if (canContinue && checkReply("game_shop_search", reply))
                  choose(order, reply["shops"]);
              });
}

void PayWayManager::choose(Value order, const Value& offers) {
  const Value methods = supportedMethods(offers, order["shopId"]);
  if (methods.empty()) return newTip(offers.empty() ? "未配置对应支付" : "本地未配置支付");
  order.set("PayWay", methods);
  if (methods.size() > 1) {
    hall().addView("PaySelectView", order);
    return;
  }
  const auto pay = [this, order] { this->pay(1, order); };
  if (loginManager().isneedthird_bind())
    loginManager().third_bind(pay);  // a guest's goods must not be lost with the device
  else
    pay();
}

void PayWayManager::pay(int method, const Value& order, const Object* owner,
                        std::function<void()> done) {
  constexpr double kDeliverySeconds = 180;  // normally the goods arrive earlier
  const std::string store = desktopStoreUrl();
  const auto orderAge = openOrderAge();
  if (!store.empty() && orderAge) {
    warningScene_ = {};
    return *orderAge < kDeliverySeconds ? newTip(kUnderWay) : warnOfOrder();
  }
  if (store.empty() && !vqInterface().GamePay(method, order, owner, std::move(done))) return;
  const int64_t shopId = order["shopId"].toInt();
  scheduler().cancel(warningTimer_);  // for the previous order
  userDefault().set(orderKey(), textf("%d %.0f", int(shopId), double(wallMillis()) / 1000));
  if (!store.empty()) sendToDesktopStore(store, shopId, order["PayWay"][method - 1]["label"]);
}

void PayWayManager::endOrder(int64_t shopId) {
  // If the player has tapped again before the goods arrived, cancels that purchase: he doesn't want
  // to pay twice.
  if (shopId && requestedGoods_["shopId"] == shopId) {
    requestedGoods_ = {};
    scheduler().cancel(replyTimer_);
  }
  const std::string order = userDefault().getString(orderKey());
  if (!shopId || order.starts_with(std::to_string(shopId) + " ")) userDefault().remove(orderKey());
}

void PayWayManager::sendToDesktopStore(const std::string& store, int64_t shopId,
                                       const Value& label) {
  constexpr double kTipDelay = 1;  // seconds; most goods arrive earlier
  const std::string key = orderKey(), order = userDefault().getString(key);
  const auto isOrderOpen = [=] { return userDefault().getString(key) == order; };
  const auto notify = [=](const std::function<void()>& show) {
    if (isOrderOpen() && key == orderKey()) show();  // only if the same player is still logged in
  };
  const TimerId tip =
      scheduler().after(this, kTipDelay, [=] { notify([] { newTip(kUnderWay); }); });
  const Value record{
      {"playerId", data().player.getPlayerId()}, {"shopId", shopId}, {"label", label}};
  http().send({.url = store, .method = HttpMethod::Post, .body = toJson(record)}, this,
              [=](const HttpReply& reply) {
                // After a success, the goods follow or are here.
                if (reply.status / 100 == 2 || !isOrderOpen()) return;
                logWarn("the store didn't confirm an order: %s", reply.reason().c_str());
                scheduler().cancel(tip);
                if (!isRefused(reply)) return notify([] { newDialog(kUnconfirmed); });
                notify([] { newTip(kFailed); });
                userDefault().remove(key);
              });
}

// The server reports a purchase only once. A player who was offline may have missed that, and
// should not pay twice by mistake. After reading the warning he can buy again. If the screen
// changes, the message box closes with it, so the next screen shows it again.
void PayWayManager::warnOfOrder() {
  if (!openOrderAge()) return;
  hall().removeView("PaySelectView");
  scheduler().cancel(warningTimer_);
  warningTimer_ = scheduler().every(this, 1, [this] {
    if (!openOrderAge()) return scheduler().cancel(warningTimer_);
    Scene* scene = director().getRunningScene();
    if (loginManager().state() != LoginManager::State::Succ || warningScene_.get() == scene) return;
    warningScene_ = Weak<Scene>(scene);
    newDialog("如果您已完成支付，商品会直接发放。请先查看金币、背包和邮件，以免重复购买。", [this] {
      endOrder();
      scheduler().cancel(warningTimer_);
    });
  });
}
