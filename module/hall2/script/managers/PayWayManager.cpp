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
Value payable(const Value& offers, const Value& shopId) {
  std::vector<Value> ways;
  Value credit;
  for (Value way : offers) {
    const std::string offered = way["label"].toText();
    const Value label = vqInterface().payLabel(offered);
    if (label == "") logWarn("unknown payment method \"%s\"", offered.c_str());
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

// Desktop computers have no store for apps. The configuration can name a server for orders instead,
// as that of the test servers does. The goods arrive as after every purchase.
std::string deskStore() {
  const std::string& platform = host().facts.platform;
  const bool isPhone = platform == "android" || platform == "ios";
  return isPhone ? "" : serverConfig().text("desk_store_url");
}

// True if the store hasn't taken the order. After any other failure it may have taken it.
bool isRefused(const HttpReply& reply) {
  constexpr int kTimeout = 408, kTooMany = 429;
  const int status = reply.status;
  return !reply.mayHaveArrived || (status / 100 == 4 && status != kTimeout && status != kTooMany);
}

// The setting with the player's last order that a store may have taken but not delivered. It is
// saved in a file, since the player may have to leave the game to pay.
std::string orderKey() { return "order_" + std::to_string(data().player.getPlayerId()); }

// How many seconds ago that order was made; empty if there is none.
std::optional<double> openFor() {
  constexpr double kLongest = 7200;  // seconds; paying in a phone's store may take as long
  const auto order = split(userDefault().getString(orderKey()), " ");
  if (order.size() != 2) return {};
  const double seconds = std::abs(double(wallMillis()) / 1000 - toNumber(order[1]));
  return seconds < kLongest ? std::optional(seconds) : std::nullopt;
}

}  // namespace

void PayWayManager::initConfig(int shopId, const Value& happyPurchase) {
  constexpr double kPatience = 10;  // seconds; then the player can do something else
  wanted_ = {{"shopId", shopId}};
  scheduler().cancel(patience_);
  patience_ = scheduler().after(this, kPatience, [this] {
    wanted_ = {};
    runWhenLoggedIn([] { newTip(kFailed); });
  });
  Value request = wanted_;
  if (!happyPurchase.isNull()) request.set("happyPurchase", happyPurchase);
  cmd("game_shop_search", request);
  Node& sign = blockScreen(*director().getRunningScene(), 0.4);
  sign.scheduleUpdate([this, &sign](double) {
    if (wanted_.isNull()) sign.removeFromParent();
  });
}

void PayWayManager::MsgData(const Value& reply) {
  const Value& others = reply["shops"][0]["shopId"];  // not every server sends it
  const bool isOther = others.toInt() && others != wanted_["shopId"];
  if (wanted_.isNull() || isOther) return;
  scheduler().cancel(patience_);
  askIdentity(reply, this, [this, reply, order = std::exchange(wanted_, {})](bool goesOn) {
    if (goesOn && checkReply("game_shop_search", reply)) choose(order, reply["shops"]);
  });
}

void PayWayManager::choose(Value order, const Value& offers) {
  const Value ways = payable(offers, order["shopId"]);
  if (ways.empty()) return newTip(offers.empty() ? "未配置对应支付" : "本地未配置支付");
  order.set("PayWay", ways);
  if (ways.size() > 1) {
    hall().addView("PaySelectView", order);
    return;
  }
  const auto pay = [this, order] { this->pay(1, order); };
  if (loginManager().isneedthird_bind())
    loginManager().third_bind(pay);  // a guest's goods must not be lost with the device
  else
    pay();
}

void PayWayManager::pay(int way, const Value& order, const Object* owner,
                        std::function<void()> done) {
  constexpr double kUsual = 180;  // seconds; normally the goods arrive earlier
  const std::string store = deskStore();
  const auto open = openFor();
  if (!store.empty() && open) {
    warnedOn_ = {};
    return *open < kUsual ? newTip(kUnderWay) : warnOfOrder();
  }
  if (store.empty() && !vqInterface().GamePay(way, order, owner, std::move(done))) return;
  const int64_t shopId = order["shopId"].toInt();
  scheduler().cancel(warning_);  // for the previous order
  userDefault().set(orderKey(), textf("%d %.0f", int(shopId), double(wallMillis()) / 1000));
  if (!store.empty()) sendToDesktopStore(store, shopId, order["PayWay"][way - 1]["label"]);
}

void PayWayManager::endOrder(int64_t shopId) {
  // If the player has tapped again before the goods arrived, cancels that purchase: he doesn't want
  // to pay twice.
  if (shopId && wanted_["shopId"] == shopId) {
    wanted_ = {};
    scheduler().cancel(patience_);
  }
  const std::string order = userDefault().getString(orderKey());
  if (!shopId || order.starts_with(std::to_string(shopId) + " ")) userDefault().remove(orderKey());
}

void PayWayManager::sendToDesktopStore(const std::string& store, int64_t shopId,
                                       const Value& label) {
  constexpr double kMoment = 1;  // seconds; most goods arrive earlier
  const std::string key = orderKey(), order = userDefault().getString(key);
  const auto isOpen = [=] { return userDefault().getString(key) == order; };
  const auto notify = [=](const std::function<void()>& show) {
    if (isOpen() && key == orderKey()) show();  // only if the same player is still logged in
  };
  const TimerId tip = scheduler().after(this, kMoment, [=] { notify([] { newTip(kUnderWay); }); });
  const Value record{
      {"playerId", data().player.getPlayerId()}, {"shopId", shopId}, {"label", label}};
  http().send({.url = store, .method = HttpMethod::Post, .body = toJson(record)}, this,
              [=](const HttpReply& reply) {
                if (reply.status / 100 == 2 || !isOpen()) return;  // the goods follow, or are here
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
  if (!openFor()) return;
  hall().removeView("PaySelectView");
  scheduler().cancel(warning_);
  warning_ = scheduler().every(this, 1, [this] {
    if (!openFor()) return scheduler().cancel(warning_);
    Scene* screen = director().getRunningScene();
    if (loginManager().state() != LoginManager::State::Succ || warnedOn_.get() == screen) return;
    warnedOn_ = Weak<Scene>(screen);
    newDialog("如果您已完成支付，商品会直接发放。请先查看金币、背包和邮件，以免重复购买。", [this] {
      endOrder();
      scheduler().cancel(warning_);
    });
  });
}
