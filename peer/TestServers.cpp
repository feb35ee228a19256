/*
 * Runs the HTTP server and the game server as one object and connects them to the handlers. The
 * constructor starts both, then writes their real addresses into the configuration that clients
 * download. After that, poll() drives them: HTTP requests go to handleRequest(), game requests to
 * the handlers that addAllHandlers() registers. Accounts, reconnection ids and inventories are
 * shared between login, saving and restoring. Handlers work on the facts of the current player, so
 * a login or an order must select the player before it touches them.
 */
#include "peer/TestServers.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/Clock.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/file/Json.h"
#include "module/config/Paths.h"
#include "module/public/script/utils/Validate.h"
#include "peer/lobby/Activities.h"
#include "peer/lobby/ActivityRewards.h"
#include "peer/lobby/Draws.h"
#include "peer/lobby/ExchangeOffers.h"
#include "peer/lobby/Mall.h"
#include "peer/lobby/Rewards.h"
#include "peer/lobby/Shop.h"
#include "peer/lobby/Trades.h"
#include "peer/lobby/Workshop.h"
#include "peer/room/Races.h"
#include "peer/room/RoomServer.h"
#include "peer/server/PeerTables.h"

namespace {

// The player's id. It depends only on the account, so it is the same after a restart.
int64_t playerIdOf(const std::string& account) {
  // The remainder is below 900,000,000, so the ids run from 100,000,000 to 999,999,999 and have
  // nine digits. A hash with the remainder 5 gives 100,000,005.
  return 100'000'000 + int64_t(std::hash<std::string>()(account) % 900'000'000);
}

// Whether the player has a valid card whose daily gift he hasn't claimed yet.
bool hasCardGift(const GameServer& game, const Value& monthCard) {
  const Value monthCardReply =
                  game.repliesFromFile("hall_month_card_search")["HALL_MONTH_CARD_SEARCH_ACKC"],
              weekCardReply =
                  game.repliesFromFile("gold_week_card_info")["GOLD_WEEK_CARD_INFO_ACKC"],
              &weekCard = weekCardReply["goldWeekCardInfo"];
  // The two flags have opposite meanings: `status` is true while the month card's gift can be
  // claimed, `alreadyGetDayAward` is true once the week card's gift has been taken. A card whose
  // end time has passed doesn't count.
  return (monthCard["endTime"].toInt() > wallMillis() && monthCardReply["status"].toBool()) ||
         (weekCard["goldWeekCardEndTime"].toInt() > wallMillis() &&
          !weekCard["alreadyGetDayAward"].toBool());
}

bool canBuyDayPack(const GameServer& game) {
  // One pack that wasn't bought today is enough. An empty list gives false, and so no red dot.
  const Value reply = game.repliesFromFile("charge_day_gift_info")["CHARGE_DAY_GIFT_INFO_ACKC"];
  return std::ranges::any_of(reply["dayGift"],
                             [](const Value& pack) { return !pack["todayBuy"].toBool(); });
}

// Sets the red dots of the lobby's buttons: a 2 in the list `functions` of the login reply.
void setRedDots(const GameServer& game, Value& loginReply) {
  // The indexes are positions in `functions`, counted from 0. Entries without a reason for a dot
  // keep the value that they have in the reply.
  constexpr int kCardsIndex = 2, kMailIndex = 9, kDayPacksIndex = 18, kSeaTasksIndex = 28,
                kRedDot = 2;
  Value& functions = loginReply.at("functions");
  if (hasCardGift(game, loginReply["playerInfo"]["monthCardInfo"]))
    functions.at(kCardsIndex) = kRedDot;
  if (hasNewMail(game)) functions.at(kMailIndex) = kRedDot;
  if (canBuyDayPack(game)) functions.at(kDayPacksIndex) = kRedDot;
  if (hasSeaTaskReward(game)) functions.at(kSeaTasksIndex) = kRedDot;
}

// This stands in for all replies of the login, so a refused client learns nothing about the
// player.
Value loginRefusal(const char* reason) {
  return {{"LOGIN_ACKC", {{"result", false}, {"msg", reason}}}};
}

}  // namespace

TestServers::TestServers(int configPort, int gamePort)
    : game(paths().packageFolder + "peer", gamePort), httpPort_(configPort) {
  // The servers must run before the configuration is completed, because the addresses below
  // contain the ports, and with port 0 these are known only after the start.
  start();
  const std::string filesUrl = httpServer_->address() + "/files/";
  config = files().readJson(game.dataFolder + "/config.json");
  if (!config)  // the package was installed without the test servers
    throw std::runtime_error("没有安装替代服务器。\n请用 --server 指定配置服务器。");
  // The addresses from the file are replaced at each construction, since the ports can differ from
  // one run to the next.
  config.set("game_server_port", game.port());
  config.set("config_url", filesUrl);
  config.set("active_ad_url", filesUrl);
  config.set("probability_notice", filesUrl + "chances.txt");
  config.set("sms_code_url", filesUrl + "sms.json");
  config.set("desk_store_url", httpServer_->address() + "/store");
  config.at("hall").set("where", filesUrl);
  config.at("bin").at("popup").set("where_is_content", filesUrl + "notice.txt");
  addAllHandlers();
}

// This also works after stop(), because httpPort_ outlives the HTTP server.
std::string TestServers::configServerAddress() const {
  return "127.0.0.1:" + std::to_string(httpPort_);
}

void TestServers::poll() {
  // The HTTP server is null between stop() and start(). The rooms and the game are polled even
  // then.
  if (httpServer_) httpServer_->poll();
  rooms.poll();
  game.poll();
}

void TestServers::stop() {
  // Only the server object goes away. httpPort_ keeps the number, with which start() opens the
  // same port again.
  httpServer_.reset();
  game.stop();
}

void TestServers::start() {
  // An HTTP server that is still there is kept, so a second start() doesn't replace it.
  if (!httpServer_)
    httpServer_ = std::make_unique<HttpServer>(
        [this](const auto& request) { return handleRequest(request); }, httpPort_);
  // If port 0 was requested, this stores the port that was really taken. A later start() then asks
  // for that one.
  httpPort_ = httpServer_->port();
  game.start();
}

std::optional<std::string> TestServers::contentAt(const std::string& path) const {
  // Contents in memory come first, so a test can replace a file without changing the disk.
  if (const auto body = servedFiles.find(path); body != servedFiles.end()) return body->second;
  // Paths with ".." are refused, since they could lead out of the folder. From the disk, only
  // paths below "/files/" are read.
  const bool isServed = path.starts_with("/files/") && path.find("..") == std::string::npos;
  return isServed ? files().read(game.dataFolder + path) : std::nullopt;
}

HttpServer::Response TestServers::handleRequest(const HttpServer::Request& request) {
  const std::string& path = request.path;
  // Counted before the path is looked up, so requests that end with 404 count too.
  ++downloadCounts[path];
  if (path == "/ConfigServer/AppConfig") return {.body = toJson(config)};
  // The comma operator handles the order first and then returns an empty response. What the player
  // gets is sent over the game connection instead.
  if (path == "/store")
    return handleOrder(parseJson(request.body, "an order")), HttpServer::Response();
  if (path == "/counted") {  // for walks: "/counted?7" is the gold of player 7
    const auto inventory = game.inventories.find(int64_t(toNumber(request.query)));
    if (inventory == game.inventories.end()) return {.status = 404};
    return {.body = std::to_string(inventory->second[idOf("GOLD")])};
  }
  // A signature that exists as content of its own is sent as it is. Only if there is none is one
  // computed below.
  if (const auto body = contentAt(path)) return {.body = *body};
  const auto contentToSign =
      path.ends_with(".sig") ? contentAt(path.substr(0, path.size() - 4)) : std::nullopt;
  // The 11 characters are "/files/" (7) and ".sig" (4). From "/files/a/b.zip.sig", which has 18
  // characters, the 7 characters "a/b.zip" remain.
  const std::string fileName =
      contentToSign ? path.substr(std::string("/files/").size(), path.size() - 11) : "";
  // The name is signed together with the content, so the signature of one file doesn't fit the
  // same content under another name.
  if (contentToSign) return {.body = signer.sign(fileName + "\n" + *contentToSign)};
  return {.status = 404, .body = std::string(2000, '.')};  // real servers also send an error page
}

// Handles a login. Any new account is accepted; for a known one the password must match. A new
// login closes the player's older connection, and that client can't reconnect. Otherwise two
// devices would disconnect each other again and again.
Value TestServers::handleLogin(const Value& login) {
  const std::string password = login["pw"].toText();
  const std::string accountName = login["account"].toText();
  // emplace() changes nothing if the account is known. So the sent password and the computed id
  // are used only for a new account, and the comparison below is against the stored password.
  Account& account =
      accounts_.emplace(accountName, Account{password, playerIdOf(accountName)}).first->second;
  if (account.password.empty()) account.password = password;
  if (account.password != password) return loginRefusal("账号或密码错误");
  constexpr int kFirstReconnectionId = 77;
  const int64_t sentReconnectionId = login["reconnectionId"].toInt();  // 0 for a new login
  // These ids aren't saved. After a restart, the first client that reconnects brings its old id,
  // which is adopted here. A player who logs in for the first time starts with 77.
  const auto [reconnectionEntry, isFirstLogin] = reconnectionIds_.emplace(
      account.player, sentReconnectionId ? sentReconnectionId : kFirstReconnectionId);
  if (sentReconnectionId && sentReconnectionId != reconnectionEntry->second)
    return loginRefusal("账号已在别处登录");
  // Each further login makes the older id invalid. If one device logs in with 77 and a second one
  // then gets 78, the first is refused when it reconnects with 77.
  if (!sentReconnectionId && !isFirstLogin) ++reconnectionEntry->second;

  game.logIn(account.player);
  if (!game.playerFacts.has("since")) game.playerFacts.set("since", wallMillis());
  Value replies = game.repliesFromFile("login");  // after logIn(), so with this player's facts
  Value& playerInfo = replies.at("LOGIN_ACKC").at("playerInfo");
  Inventory& inventory = game.inventories[account.player];
  // An empty inventory means a new player. He gets the gold and the items of the login file, and
  // then the counts in the fact `has`, which replace those of the file.
  if (inventory.empty()) {
    inventory[idOf("GOLD")] = playerInfo["gold"].toInt();
    for (size_t i = 0; i < playerInfo["growId"].size(); ++i)
      inventory[int(playerInfo["growId"][i].toInt())] = playerInfo["growValue"][i].toInt();
    for (const Field& item : game.playerFacts["has"].fields())
      inventory[idOf(item.name)] = item.value.toInt();
  }
  playerInfo.merge({{"playerId", account.player},
                    {"reconnectionId", reconnectionEntry->second},
                    {"gold", inventory[idOf("GOLD")]}});
  playerInfo.at("vipInfo").set("level", inventory[idOf("VIP")]);
  setRedDots(game, replies.at("LOGIN_ACKC"));
  Value packs = Value::list();  // each can be bought once
  // Packs whose shop id is in the fact `bought` are left out.
  for (const Value& pack : playerInfo["specialGifgBag"])
    if (!game.playerFacts["bought"].has(pack["shopId"].toText())) packs.push(pack);
  playerInfo.set("specialGifgBag", packs);
  // The lists of the file were only the first stock. They are emptied and filled from the
  // inventory, with the id and the count of an item at the same position.
  playerInfo.merge({{"growId", Value::list()}, {"growValue", Value::list()}});
  for (const auto& [id, count] : inventory) {
    playerInfo.at("growId").push(id);
    playerInfo.at("growValue").push(count);
  }
  // A bound mobile number is an account of its own with the same player. So the number is found by
  // searching for an account of this player whose name is a mobile number.
  const auto isOwnMobile = [&](const auto& entry) {
    return entry.second.player == account.player && isMobileNumber(entry.first);
  };
  replies.at("LOGIN_ACKC").set("bindMobile", std::ranges::any_of(accounts_, isOwnMobile));
  // A player who logs in again can still have a place in a room. The reply then names the game and
  // the zone of that room.
  if (const RoomServer* room = rooms.roomOf(account.player))
    replies.at("LOGIN_ACKC").merge({{"gameId", RoomServers::kGameId}, {"zoneId", room->zone}});
  return replies;
}

Value TestServers::playersToSave() {
  Value accounts = Value::record(), players = Value::record();
  // The result looks like {"accounts": {"guest1": 100000005}, "players": {"100000005": {"facts":
  // {}, "purse": {"100010": 5}}}}. Two accounts of one player write the same entry twice, which
  // does no harm.
  for (const auto& [name, account] : accounts_) {
    accounts.set(name, account.player);
    Value& player = players.at(std::to_string(account.player));
    player.set("facts", game.factsOf(account.player));
    for (const auto& [id, count] : game.inventories[account.player])
      player.at("purse").set(std::to_string(id), count);
  }
  return {{"accounts", accounts}, {"players", players}};
}

void TestServers::restorePlayers(const Value& savedPlayers) {
  // This creates accounts with an empty password, which handleLogin() takes as the sign to accept
  // the first one that is sent.
  for (const Field& account : savedPlayers["accounts"].fields())
    accounts_[std::string(account.name)].player = account.value.toInt();
  for (const Field& player : savedPlayers["players"].fields()) {
    const auto id = int64_t(toNumber(player.name));
    // playerFacts belongs to the current player, so he must be selected before his facts are
    // replaced.
    game.setCurrentPlayer(id);
    if (player.value["facts"].isRecord()) game.playerFacts = player.value["facts"];
    // Players of older versions could spend points that they only seemed to have.
    for (const char* points : {"batteryGold", "duelPoints", "fireworks", "splendour"})
      if (game.playerFacts[points].toInt() < 0) game.playerFacts.erase(points);
    // This is the only negative count that is kept. A saved -9 stays -9, while -3 becomes 0.
    constexpr int64_t kForever = -9;
    for (const Field& count : player.value["purse"].fields())
      game.inventories[id][int(toNumber(count.name))] =
          count.value == kForever ? kForever : std::max<int64_t>(0, count.value.toInt());
  }
}

// Players reach higher levels by the time that they spend in rooms. The game sends a heartbeat
// every 15 s.
Value TestServers::countPlayTime(Value replies) {
  constexpr int kHeartbeatSeconds = 15, kSecondsPerExperience = 7;
  RoomServer* room = rooms.roomOf(game.playerId());
  // Time outside rooms doesn't count.
  if (!room) return replies;
  const int64_t fishingSeconds = game.playerFacts["fishingSeconds"].toInt() + kHeartbeatSeconds;
  game.playerFacts.set("fishingSeconds", fishingSeconds);
  Value& secondsToday = game.playerFacts.at("today").at("fishingSeconds");
  secondsToday = secondsToday.toInt() + kHeartbeatSeconds;
  countUp(game.playerFacts.at("today"), "secondsInZone", room->zone, kHeartbeatSeconds);
  Inventory& inventory = game.inventories[game.playerId()];
  // A reference into the inventory, so raising `level` below also changes what the player owns.
  int64_t& level = inventory[idOf("KVOR_PLAYER_LV")];
  const Value nextLevelRow = roomRow("levels", "lv", level + 1);
  // There is no row after the highest level. Otherwise the total time decides: for 100 points, 46
  // heartbeats (690 s, 98 points) are too few, and 47 (705 s, 100 points) are enough. One
  // heartbeat raises the level by at most one.
  if (!nextLevelRow || nextLevelRow["expTotal"].toInt() > fishingSeconds / kSecondsPerExperience)
    return replies;
  ++level;
  inventory[idOf("KVOR_EXPERIENCE")] = nextLevelRow["expTotal"].toInt();
  RoomServer::Seat& seat = *room->seatOf(game.playerId());
  seat.playerState.set("playerLevel", level);
  // The same message goes to the room and into the player's own replies.
  const Value award{{"seat", seat.number},
                    {"playerLevel", level},
                    {"awardGrowId", Value::list({idOf("DIAMOND")})},
                    {"awardGrowCnt", Value::list({5})}};
  room->broadcast("FISH_PLAYER_UPGRADE_AWARD_ACKC", award, &seat);
  replies.set("FISH_PLAYER_UPGRADE_AWARD_ACKC", award);
  return replies;
}

// The store for desktop players. Each order counts as paid.
void TestServers::handleOrder(const Value& order) {
  const int64_t player = order["playerId"].toInt();
  // An order arrives by HTTP and not over the player's connection, so the player must be selected
  // here before goods are delivered.
  game.setCurrentPlayer(player);
  Value messages = deliverGoods(game, player, int(order["shopId"].toInt()));
  // Without delivered goods there is no bonus either.
  if (messages && order["label"] == "zhifubao")  // a bonus that the payment screen promises
    messages.set("NEW_MAIL_INFO_ACKC",
                 addMail(game, "充值赠送", idAndCountText(idOf("GOLD"), 6000)));
  for (const Field& message : messages.fields())
    game.push(game.clientOf(player), message.name, message.value);
}

// The lobby and room handlers are registered first. Assigning a handler to a name replaces an
// earlier one, so the handlers below win if a name occurs twice.
void TestServers::addAllHandlers() {
  addActivityHandlers(game);
  addActivityRewardHandlers(game);
  addDrawHandlers(game);
  addExchangeOfferHandlers(game);
  addTradeHandlers(game);
  addShopHandlers(game);
  addMallHandlers(game);
  addWorkshopHandlers(game);
  addRewardHandlers(game);
  addRaceHandlers(game);
  game.handlers["login"] = [this](const Value& login, const Value&) { return handleLogin(login); };
  game.handlers["heart"] = game.withInventoryUpdate([this](const Value&, Value replies) {
    // This completes the replies in place, so it must run before they are moved into
    // countPlayTime().
    announceRewards(game, replies);
    return countPlayTime(std::move(replies));
  });
  game.handlers["register"] = [this](const Value& request, const Value&) {
    // Without this, handleLogin() would compare the new password with that of an existing account
    // and could refuse the registration.
    accounts_.erase(request["register"]["account"].toText());
    return handleLogin(request["register"]);
  };
  game.handlers["change_pw"] = [this](const Value& request, Value replies) {
    const auto account = accounts_.find(request["mobile"].toText());
    if (account != accounts_.end()) account->second.password = request["newPw"].toText();
    return replies;
  };
  // The player can then also log in with the mobile number.
  game.handlers["bind_mobile"] = [this](const Value& request, const Value&) {
    const Account account{request["newPw"].toText(), game.playerId()};
    // The number becomes a second account for the same player. emplace() fails if the number is
    // already in use, and then the existing account stays as it is.
    const bool isNew = accounts_.emplace(request["mobile"].toText(), account).second;
    return Value{{"BIND_MOBILE_ACKC", {{"result", isNew}, {"msg", isNew ? "" : "该手机号已绑定"}}}};
  };
  game.handlers["quick_register"] = [this](const Value&, Value replies) {
    // From the clock, since guest accounts from earlier starts still exist.
    const std::string suffix = textf("%llx", (long long)(wallMillis() + ++guestCount_));
    // No account is stored here. It is created when the client logs in with this name and
    // password. The counter makes the names differ even if two requests come in the same
    // millisecond.
    replies.at("QUICK_REGISTER_ACKC").merge({{"account", "guest" + suffix}, {"pw", "pw" + suffix}});
    return replies;
  };
}
