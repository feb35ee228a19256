#include "module/hall2/script/managers/PayWayManager.h"

#include <algorithm>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/file/Json.h"
#include "engine/net/Http.h"
#include "engine/scene/Director.h"
#include "host/Host.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/HeldPrizes.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/managers/Identity.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/network/ServerConfigManager.h"
#include "module/sdk/pb/Ask.h"
#include "module/sdk/util/VQInterface.h"

namespace {

constexpr const char *kFailed = "请求失败，请稍后重试", *kUnderWay = "订单处理中，请稍候";
constexpr const char* kUnconfirmed =
    "商店没有确认订单。如果您已完成支付，商品稍后会发放，请勿重复购买。";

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

// A desk has no store of its own. A configuration may name one, as that of the stand-in servers
// does, and what was paid there comes back as the server's notice, like every purchase.
std::string deskStore() {
  const std::string& platform = host().facts.platform;
  const bool isPhone = platform == "android" || platform == "ios";
  return isPhone ? "" : serverConfig().text("desk_store_url");
}

// Any other failure may have come after the store took the order.
bool isRefused(const HttpReply& reply) {
  constexpr int kTimeout = 408, kTooMany = 429;
  const int status = reply.status;
  return !reply.hasLeft || (status / 100 == 4 && status != kTimeout && status != kTooMany);
}

}  // namespace

void PayWayManager::initConfig(int shopId, const Value& happyPurchase) {
  constexpr double kPatience = 10;  // s; then the player does something else
  wanted_ = {{"shopId", shopId}};
  scheduler().cancel(patience_);
  patience_ = scheduler().after(this, kPatience, [this] {
    wanted_ = {};
    tellLater([] { newTip(kFailed); });
  });
  Value request = wanted_;
  if (!happyPurchase.isNull()) request.set("happyPurchase", happyPurchase);
  // A refusal is told below, after the question who is playing.
  ask(*director().getRunningScene(), "game_shop_search", request, {}, {{-1, ""}});
}

void PayWayManager::MsgData(const Value& reply) {
  const Value& others = reply["shops"][0]["shopId"];  // not every server says what it offers
  const bool isOther = others.toInt() && others != wanted_["shopId"];
  if (wanted_.isNull() || isOther) return;
  scheduler().cancel(patience_);
  askIdentity(reply, this, [this, reply, order = std::exchange(wanted_, {})](bool goesOn) {
    if (goesOn && isAgreed("game_shop_search", reply)) choose(order, reply["shops"]);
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
    loginManager().third_bind(pay);  // what a guest buys must not be lost with the device
  else
    pay();
}

// --- The order ---

void PayWayManager::pay(int way, const Value& order, const Object* owner,
                        std::function<void()> done) {
  constexpr double kPatience = 180;  // s; what a desk's store has not delivered by then won't come
  const std::string store = deskStore();
  if (!store.empty() && isOpen() && steadySeconds() < order_->since + kPatience)
    return newTip(kUnderWay);
  if (store.empty() && !vqInterface().GamePay(way, order, owner, std::move(done))) return;
  order_ = make<Order>();
  order_->shopId = order["shopId"].toInt();
  order_->playerId = data().player.getPlayerId();
  order_->since = steadySeconds();
  loginManager().succeeded.connect(order_.get(), [this](const Value&) {
    if (isOpen()) warn();
  });
  if (!store.empty()) sendToDesk(store, order["PayWay"][way - 1]["label"]);
}

bool PayWayManager::isOpen() const {
  constexpr double kLongest = 1800;  // s; paying in a phone's store may take as long
  return order_ && order_->playerId == data().player.getPlayerId() &&
         steadySeconds() < order_->since + kLongest;
}

void PayWayManager::endOrder(int64_t shopId) {
  if (isOpen() && (!shopId || shopId == order_->shopId)) order_ = nullptr;
}

void PayWayManager::sendToDesk(const std::string& store, const Value& label) {
  constexpr double kMoment = 1;  // s; most goods are there by then
  const TimerId tip = scheduler().after(order_.get(), kMoment, [this] {
    if (isOpen()) newTip(kUnderWay);
  });
  const Value order{{"playerId", order_->playerId}, {"shopId", order_->shopId}, {"label", label}};
  http().send({.url = store, .method = HttpMethod::Post, .body = toJson(order)}, order_.get(),
              [this, tip](const HttpReply& reply) {
                if (reply.status / 100 == 2) return;  // the goods follow
                logWarn("the store: %s %d", reply.failed.c_str(), reply.status);
                scheduler().cancel(tip);
                if (isOpen()) isRefused(reply) ? newTip(kFailed) : newDialog(kUnconfirmed);
                if (isRefused(reply)) order_ = nullptr;
              });
}

// The server tells of a purchase once. Who was away for so long that he had to log in again may
// have missed it, and must not pay twice unknowingly. Once warned, he buys as he likes.
void PayWayManager::warn() {
  hall().removeView("PaySelectView");
  constexpr double kLobby = 1;  // until it has taken the place of the login screen
  tellLater(
      [this] {
        if (!isOpen()) return;
        order_ = nullptr;
        newDialog("如果您已完成支付，商品会直接发放。请先查看金币、背包和邮件，以免重复购买。");
      },
      kLobby);
}
