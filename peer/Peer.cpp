#include "peer/Peer.h"

#include "engine/core/Clock.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/file/Json.h"
#include "module/config/Paths.h"
#include "module/public/script/utils/Validate.h"
#include "peer/SmallGames.h"
#include "peer/Tables.h"
#include "peer/Trades.h"
#include "peer/room/RoomServer.h"

namespace {

// The level that a member has reached, by what he has paid in all.
int64_t levelFor(int64_t credits, int64_t level) {
  for (const Value& row : lobbyTable("GameVip"))
    if (row["levelUp"].toInt() <= credits) level = std::max(level, row["level"].toInt());
  return level;
}

// The same after the servers were started anew, when their players come back.
int64_t playerWith(const std::string& account) {
  return 100'000'000 + int64_t(std::hash<std::string>()(account) % 900'000'000);
}

Value refused(const char* reason) {
  return {{"LOGIN_ACKC", {{"result", false}, {"msg", reason}}}};
}

}  // namespace

Peer::Peer(int configPort, int gamePort)
    : game(paths().package + "peer", gamePort), port_(configPort) {
  comeUp();
  const std::string location = web_->address() + "/files/";
  config = files().readJson(game.folder + "/config.json");
  config.set("game_server_port", game.port());
  config.set("config_url", location);
  config.set("active_ad_url", location);
  config.set("probability_notice", location + "chances.txt");
  config.set("sms_code_url", location + "sms.json");
  config.set("desk_store_url", web_->address() + "/store");
  config.at("hall").set("where", location);
  config.at("bin").at("popup").set("where_is_content", location + "notice.txt");
  addRules();
}

std::string Peer::configServer() const { return "127.0.0.1:" + std::to_string(port_); }

void Peer::poll() {
  if (web_) web_->poll();
  rooms.poll();
  game.poll();
}

void Peer::goDown() {
  web_.reset();
  game.goDown();
}

void Peer::comeUp() {
  if (!web_)
    web_ = std::make_unique<HttpServer>([this](const auto& request) { return answer(request); },
                                        port_);
  port_ = web_->port();
  game.comeUp();
}

std::optional<std::string> Peer::find(const std::string& path) const {
  if (const auto body = served.find(path); body != served.end()) return body->second;
  const bool inside = path.starts_with("/files/") && path.find("..") == std::string::npos;
  return inside ? files().read(game.folder + path) : std::nullopt;
}

HttpServer::Answer Peer::answer(const HttpServer::Request& request) {
  const std::string& path = request.path;
  ++fetched[path];
  if (path == "/ConfigServer/AppConfig") return {.body = toJson(config)};
  if (path == "/store")
    return serveStore(parseJson(request.body, "an order")), HttpServer::Answer();
  if (path == "/counted") {  // "/counted?7": how much gold that player has, for walks
    const auto purse = game.purses.find(int64_t(toNumber(request.query)));
    if (purse == game.purses.end()) return {.status = 404};
    return {.body = std::to_string(purse->second[idOf("GOLD")])};
  }
  if (const auto body = find(path)) return {.body = *body};
  const auto original =
      path.ends_with(".sig") ? find(path.substr(0, path.size() - 4)) : std::nullopt;
  const std::string name =
      original ? path.substr(std::string("/files/").size(), path.size() - 11) : "";
  return original ? HttpServer::Answer{.body = signer.sign(name + "\n" + *original)}
                  : HttpServer::Answer{.status = 404};
}

// Whoever comes with an account is let in; only a second password for the same account is wrong.
// Who logs in again ends his older line, which can't come back: two devices would take turns.
Value Peer::letIn(const Value& login, Value replies) {
  const std::string password = login["pw"].toText();
  const std::string name = login["account"].toText();
  const auto [known, isNew] = accounts_.emplace(name, Account{password, playerWith(name)});
  const auto& [account, own] = *known;
  if (own.password != password) return refused("账号或密码错误");
  Value& info = replies.at("LOGIN_ACKC").at("playerInfo");
  const int64_t last = login["reconnectionId"].toInt();  // 0: he doesn't come back to it
  const auto [visit, isFirst] =
      visits_.emplace(own.player, last ? last : info["reconnectionId"].toInt());
  if (last && last != visit->second) return refused("账号已在别处登录");
  if (!last && !isFirst) ++visit->second;

  game.logIn(own.player);
  Counts& purse = game.purses[own.player];
  if (isNew) {
    purse[idOf("GOLD")] = info["gold"].toInt();
    for (size_t i = 0; i < info["growId"].size(); ++i)
      purse[int(info["growId"][i].toInt())] = info["growValue"][i].toInt();
  }
  info.merge(
      {{"playerId", own.player}, {"reconnectionId", visit->second}, {"gold", purse[idOf("GOLD")]}});
  if (const Value& end = game.facts["monthCardEnd"]) info.at("monthCardInfo").set("endTime", end);
  Value packs = Value::list();  // each is sold once
  for (const Value& pack : info["specialGifgBag"])
    if (!game.facts["bought"].has(pack["shopId"].toText())) packs.push(pack);
  info.set("specialGifgBag", packs);
  info.merge({{"growId", Value::list()}, {"growValue", Value::list()}});
  for (const auto& [id, count] : purse) {
    info.at("growId").push(id);
    info.at("growValue").push(count);
  }
  const auto isOwnMobile = [&](const auto& entry) {
    return entry.second.player == own.player && isMobileNumber(entry.first);
  };
  replies.at("LOGIN_ACKC").set("bindMobile", std::ranges::any_of(accounts_, isOwnMobile));
  if (const RoomServer* room = rooms.roomOf(own.player))
    replies.at("LOGIN_ACKC").merge({{"gameId", RoomServers::kGame}, {"zoneId", room->zone}});
  return replies;
}

Value Peer::sell(int64_t player, int shopId) {
  Value goods = shopGoods(shopId);
  if (goods.isNull()) goods = {{"price", 600}, {"prop", "100001,60000"}};
  const int price = int(goods["price"].toInt());
  // A cart holds what was said when its price was asked for.
  const Value cart = game.facts["cart"];
  std::string won = cart ? cart["propId1"].toText() + "," + cart["cnt1"].toText() + ";" +
                               cart["propId2"].toText() + "," + cart["cnt2"].toText()
                         : goods["prop"].toText();
  if (goods.has("other")) won += ";" + goods["other"].toText();
  if (isDoubled(shopId)) won += ";" + goods["prop"].toText();
  won += textf(";%d,%d;%d,%d", idOf("CHARGE"), price, idOf("VIP_CREDITS"), price / 100);
  const std::string name = std::to_string(shopId);
  countUp(game.facts, "bought", name);
  game.facts.at("boughtAt").set(name, wallMillis() / 1000);

  // Points that only an activity counts come with its packs.
  const Value packs = files().readJson(game.folder + "/packs.json"), points = packs[name];
  for (const Field& more : points.fields()) {
    Value& fact = game.facts.at(more.name);
    fact = fact.toInt() + more.value.toInt();
  }

  Counts& purse = game.purses[player];
  Value notice{{"shopId", shopId}, {"moneyCent", price}, {"buyCount", 1}};
  const Value counts = give(purse, won, &notice);
  constexpr int64_t kDay = 86'400'000;
  constexpr std::pair<int, int> kMonthCards[] = {{103, 7}, {302, 30}, {3201, 15}};  // and days
  for (const auto& [card, days] : kMonthCards)
    if (shopId == card) {
      Value& end = game.facts.at("monthCardEnd");
      end = end.toInt(wallMillis() + 30 * kDay) + days * kDay;
      notice.set("monthCardEndTime", end);
    }
  Value told{{"PUSH_UPDATE_GROW_ACKC",
              {{"growList", counts}, {"gold", purse[idOf("GOLD")]}, {"playerId", player}}},
             {"CHARGE_NOTIFY_ACKC", notice}};
  int64_t& level = purse[idOf("VIP")];
  if (const int64_t reached = levelFor(purse[idOf("VIP_CREDITS")], level); reached > level)
    told.set("PUSH_VIP_INFO_ACKC", {{"level", level = reached}});
  constexpr int kGoldWeekCard = 301;
  if (shopId == kGoldWeekCard) {
    game.facts.set("goldWeekCardEndTime", wallMillis() + 7 * kDay);
    told.set("GOLD_WEEK_CARD_END_TIME_PUSH_ACKC",
             {{"goldWeekCardEndTime", game.facts["goldWeekCardEndTime"]}});
  }
  return told;
}

// Some goods bring twice as much when they are bought for the first time.
bool Peer::isDoubled(const Value& shopId) const {
  const Value offers = game.answersTo("active_shop_info")["ACTIVE_SHOP_INFO_ACKC"];
  return offers["firstChargeDouble"].contains(shopId) && !game.facts["bought"].has(shopId.toText());
}

// A desk has no store of its own, so this server is one for it: what is ordered counts as paid.
void Peer::serveStore(const Value& order) {
  const int64_t player = order["playerId"].toInt();
  const Value told = sell(player, int(order["shopId"].toInt()));
  for (const Field& message : told.fields())
    game.push(game.clientOf(player), message.name, message.value);
}

Value Peer::openMails(const Value& request, Value replies) {
  Value& reply = replies.at("OPERATION_MAIL_ACKC");
  const bool takes = request["operation"] == "getMailReward";
  const Value known = game.answersTo("mail_info");
  std::string won;
  for (const Value& mail : known["MAIL_INFO_ACKC"]["mails"])
    if (takes && mail["state"] != 2 && request["mailId"].contains(mail["id"]))
      won += (won.empty() ? "" : ";") + mail["mailReward"].toText();
  if (takes)
    for (const Value& id : request["mailId"]) game.facts.at("mail").set(id.toText(), 2);
  if (won.empty()) return replies;
  Counts& purse = game.purses[game.player()];
  give(purse, won);
  reply.merge({{"gold", purse[idOf("GOLD")]}, {"rewards", won}});
  return replies;
}

// Takes the price and puts the goods, or what is left to say of them, into the reply.
Value Peer::exchange(const Value& request, Value replies) {
  Value& reply = replies.at(replies.fields().front().name);
  const Value shop = game.answersTo("coupon_shop_info")["COUPON_SHOP_INFO_ACKC"];
  const int64_t id = request["exchangeId"].toInt();
  size_t at = 0;
  while (at < shop["exchangeIds"].size() && shop["exchangeIds"][at] != id) ++at;
  const auto told = [&](const char* field) { return shop[field][at].toInt(); };
  const bool isShipped = replies.has("COUPON_EXCHANGE_GOODS_ACKC");
  const int64_t count = isShipped ? 1 : request["exchangeNum"].toInt(),
                price = told("consume") * count, limit = told("dailyExchangeCountLimit");
  int64_t& owned = game.purses[game.player()][int(told("consumeType"))];
  const int refusal = at == shop["exchangeIds"].size()                           ? 1
                      : owned < price                                            ? 3
                      : told("remain") < count                                   ? 4
                      : limit >= 0 && told("dailyAlreadyExchangeCount") >= limit ? 6
                                                                                 : 0;
  reply.set("result", refusal);
  if (isShipped && told("consumeType") == idOf("RED_PACKET")) reply.set("couponType", 2);
  if (refusal) return replies;
  owned -= price;
  const std::string name = std::to_string(id);
  game.facts.at("stock").set(name, told("remain") - count);
  game.facts.at("taken").set(name, told("dailyAlreadyExchangeCount") + count);
  reply.set("remain", game.facts["stock"][name]);
  reply.set("dailyAlreadyExchangeCount", game.facts["taken"][name]);
  game.facts.at("exchanged")
      .push({{"exchangeId", id},
             {"exchangeInfo", shop["name"][at]},
             {"exchangeTime", "2023-11-15 08:00:00"},
             {"consumeType", told("consumeType")},
             {"state", isShipped ? 0 : 1},
             {"itemId", toNumber(split(shop["award"][at].toText(), ",")[0])}});
  return replies;
}

// One task, or with -1 all of a category that are done.
Value Peer::takeTasks(const std::string& tasks, const Value& request, Value replies) {
  Value& reply = replies.at(replies.fields().front().name);
  const Value known = game.answersTo(tasks);
  for (const Value& task : known.fields().front().value["taskInfo"]) {
    const bool isAsked = request["taskId"] == -1 ? task["category"] == request["category"]
                                                 : task["taskId"] == request["taskId"];
    if (!isAsked || !task["isComplete"].toBool() || task["alreadyGetAward"].toBool()) continue;
    game.facts.at("tasks").set(task["taskId"].toText(), true);
    reply.at("taskIds").push(task["taskId"]);
    for (const char* list : {"growId", "growValue"})
      for (const Value& item : task[list]) reply.at(list).push(item);
  }
  if (!reply.has("taskIds")) reply.set("resultId", 5);
  return replies;
}

void Peer::addRules() {
  addSmallGames(game);
  addTrades(game);
  game.rules["login"] = [this](const Value& login, Value replies) {
    return letIn(login, std::move(replies));
  };
  game.rules["register"] = [this](const Value& request, const Value&) {
    accounts_.erase(request["register"]["account"].toText());
    return letIn(request["register"], game.answersTo("login"));
  };
  game.rules["change_pw"] = [this](const Value& request, Value replies) {
    const auto account = accounts_.find(request["mobile"].toText());
    if (account != accounts_.end()) account->second.password = request["newPw"].toText();
    return replies;
  };
  // The player gets a second way in.
  game.rules["bind_mobile"] = [this](const Value& request, const Value&) {
    const Account account{request["newPw"].toText(), game.player()};
    const bool isNew = accounts_.emplace(request["mobile"].toText(), account).second;
    return Value{{"BIND_MOBILE_ACKC", {{"result", isNew}, {"msg", isNew ? "" : "该手机号已绑定"}}}};
  };
  game.rules["quick_register"] = [this](const Value&, Value replies) {
    // By the clock: those of an earlier start are still in.
    const std::string account = textf("guest%llx", (long long)(wallMillis() + ++guests_));
    replies.at("QUICK_REGISTER_ACKC").merge({{"account", account}, {"pw", "pw" + account}});
    return replies;
  };
  game.rules["operation_mail"] = game.counting([this](const Value& request, Value replies) {
    return openMails(request, std::move(replies));
  });
  for (const char* way : {"coupon_exchange", "coupon_exchange_goods"})
    game.rules[way] = game.counting([this](const Value& request, Value replies) {
      return exchange(request, std::move(replies));
    });
  for (const std::string tasks : {"active_warship_task", "active_secret_order_task"})
    game.rules[tasks + "_award"] =
        game.counting([this, tasks](const Value& request, Value replies) {
          return takeTasks(tasks + "_info", request, std::move(replies));
        });
  game.rules["coupon_exchange_history"] = [this](const Value&, Value replies) {
    for (const Value& record : game.facts["exchanged"])
      replies.at("COUPON_EXCHANGE_HISTORY_ACKC").at("couponHistory").push(record);
    return replies;
  };
  // Codes begin with FISH, and serve once.
  game.rules["cdkey"] = game.counting([this](const Value& request, Value replies) {
    const std::string code = request["cdkeyId"].toText();
    Value& used = game.facts.at("usedCodes").at(code);
    const int refusal = !code.starts_with("FISH") ? 1 : used.toBool() ? 2 : 0;
    used = true;
    return refusal ? Value{{"CDKEY_ACKC", {{"result", refusal}}}} : replies;
  });
  game.rules["game_shop_search"] = [this](const Value& request, Value replies) {
    game.facts.set("cart", request["happyPurchase"]);
    const Value goods = shopGoods(request["shopId"]);
    Value& ways = replies.at("GAME_SHOP_SEARCH_ACKC").at("shops");
    for (size_t i = 0; i < ways.size() && goods; ++i)
      ways.at(i).merge({{"name", goods["name"]}, {"price", goods["price"]}});
    return replies;
  };
  game.rules["active_shop_info"] = [this](const Value&, Value replies) {
    Value& doubled = replies.at("ACTIVE_SHOP_INFO_ACKC").at("firstChargeDouble");
    Value left = Value::list();
    for (const Value& shopId : doubled)
      if (isDoubled(shopId)) left.push(shopId);
    doubled = left;
    return replies;
  };
  game.rules["charge_order_sigin"] = [this](const Value& request, Value replies) {
    replies.merge(sell(game.player(), int(request["shopId"].toInt())));
    return replies;
  };
}
