/*
 * Answers the game client over TCP, mostly from JSON files. Received bytes become messages, and
 * handleRequest finds the replies, stores the facts they change, lets a registered handler adjust
 * them and sends them, at once or after a delay. playerFacts holds the facts of one player at a
 * time, so setCurrentPlayer must run before anything reads or fills placeholders for another. Time
 * passes in poll(), which must be called regularly to receive data and to release delayed
 * messages.
 */
#include "peer/server/GameServer.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <ctime>

#include "engine/core/Clock.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/file/Json.h"
#include "module/public/script/utils/Items.h"
#include "peer/server/PeerTables.h"

namespace {

// Days begin at midnight in the time zone of this computer, as in the game.
int64_t utcOffsetMillis() {
  const std::time_t now = wallMillis() / 1000;
  std::tm date{};
  localtime_r(&now, &date);
  // tm_gmtoff is in seconds: two hours east of UTC gives 7,200,000.
  return 1000 * date.tm_gmtoff;
}

// In days since 1970.
int64_t currentDay() { return (wallMillis() + utcOffsetMillis()) / kMillisPerDay; }

// Weeks begin on Monday, and 1970 began on a Thursday.
int64_t weekOf(int64_t day) { return (day + 3) / 7; }

std::chrono::year_month monthOf(int64_t day) {
  const std::chrono::year_month_day date{std::chrono::sys_days{std::chrono::days{day}}};
  return date.year() / date.month();
}

}  // namespace

GameServer::GameServer(std::string folder, int port) : dataFolder(std::move(folder)), port_(port) {
  if (const char* mood = std::getenv("MOOD")) setMood(mood);
  start();
}

// Does nothing if the server is already running, so it can be called again after stop().
void GameServer::start() {
  if (tcpServer_) return;
  tcpServer_ = std::make_unique<TcpServer>(port_);
  // Keeps the port that the server really uses, so that a later start takes the same one.
  port_ = tcpServer_->port();
  tcpServer_->onConnected = [this](int client) { clients_[client]; };
  tcpServer_->onClosed = [this](int client) { removeClient(client); };
  tcpServer_->onData = [this](int client, std::string_view bytes) {
    clients_[client].reader.readMessages(bytes, [=, this](int messageId, std::string_view body) {
      // Otherwise a bad request would be read again.
      runAndReportErrors([&] { handleRequest(client, messageId, body); });
    });
  };
}

void GameServer::stop() {
  // The order matters: without a server, send() drops whatever the callbacks below try to send.
  // The clients are moved out first, so that the callbacks find none left and can't disturb the
  // loop.
  tcpServer_.reset();
  for (const auto& [client, connection] : std::exchange(clients_, {}))
    if (onDisconnected) onDisconnected(client);
}

void GameServer::poll() {
  if (!tcpServer_) return;
  // Looking at the front is enough, because send() keeps each queue sorted by time.
  for (auto& [client, connection] : clients_)
    for (; !connection.delayedMessages.empty() &&
           connection.delayedMessages.front().first <= steadySeconds();
         connection.delayedMessages.pop_front())
      tcpServer_->send(client, connection.delayedMessages.front().second);
  tcpServer_->poll();
}

void GameServer::removeClient(int client) {
  // The callback runs before the entry is erased, so that it can still ask which player this
  // client was.
  if (onDisconnected) onDisconnected(client);
  clients_.erase(client);
}

void GameServer::logIn(int64_t player) {
  // A player has one connection at a time. A second login closes the older one and removes it at
  // once, so that clientOf() finds the new one.
  if (const int previousClient = clientOf(player);
      previousClient && previousClient != currentClient_) {
    tcpServer_->close(previousClient);
    removeClient(previousClient);
  }
  setCurrentPlayer(player);
  clients_[currentClient_].player = player;
}

// Swaps in the facts of another player, and brings them up to date if a new day has begun since
// they were last used. It runs for each accepted request, so it returns early if the day is the
// same.
void GameServer::setCurrentPlayer(int64_t player) {
  if (player != currentPlayer_) {
    otherPlayersFacts_[currentPlayer_] = playerFacts;
    // A player without stored facts starts with a copy of those of player 0, the state before
    // anyone logged in.
    playerFacts = otherPlayersFacts_[otherPlayersFacts_.contains(player) ? player : 0];
    currentPlayer_ = player;
  }
  if (!player) return;  // nobody has logged in yet
  const Value savedToday = playerFacts["today"];
  if (savedToday["day"] == currentDay()) return;
  // He gets today's date and day number 1 unless a number is set, but no messages or resets for a
  // new day.
  if (!savedToday["day"])  // a new player
    return playerFacts.at("today").merge(
        {{"day", currentDay()}, {"number", savedToday["number"].toInt(1)}});
  // Not below 0, in case the clock was set back. Day number 3 on day 100 becomes 5 on day 102.
  const int64_t previousDay = savedToday["day"].toInt(),
                elapsedDays = std::max<int64_t>(0, currentDay() - previousDay);
  // Stored before the file is read below, so that its placeholders already see the new day.
  playerFacts.set("today",
                  {{"day", currentDay()}, {"number", savedToday["number"].toInt(1) + elapsedDays}});
  if (monthOf(previousDay) != monthOf(currentDay()))
    for (const char* monthlyFact : {"signDays", "signGifts"}) playerFacts.erase(monthlyFact);
  // This file has the messages for a new day. Its "then" resets the daily counts. "forget" and
  // "forgetWeekly" list the facts to delete.
  Value messages = repliesFromFile("update_info");
  const Value newCounts = messages["then"];
  std::vector<Value> forgottenFacts{messages["forget"]};
  // Compares week numbers, not elapsed days: day 3, a Sunday, is in week 0, and day 4, a Monday,
  // in week 1. One day can thus start a new week.
  if (weekOf(previousDay) != weekOf(currentDay()))
    forgottenFacts.push_back(messages["forgetWeekly"]);
  // These three are instructions to the server. What remains are the messages for the client.
  for (const char* name : {"then", "forget", "forgetWeekly"}) messages.erase(name);
  for (const Value& idsByFact : forgottenFacts)
    for (const Field& facts : idsByFact.fields())
      for (const Value& id : facts.value) playerFacts.at(facts.name).erase(id.toText());
  // The counts are set and not added, so unused ones from yesterday are lost. A player whose
  // inventory is still empty is skipped.
  if (Inventory& inventory = inventories[player]; !inventory.empty()) {
    for (const Field& count : newCounts.fields()) inventory[idOf(count.name)] = count.value.toInt();
    inventory[idOf("RELIEF_CNT")] =
        lobbyRow("GameVip", "level", inventory[idOf("VIP")])["count"].toInt();
  }
  if (const int client = clientOf(player))
    for (const Field& message : messages.fields()) push(client, message.name, message.value);
}

// The current player must be checked first: his entry among the others dates from the last switch
// and may be out of date.
Value GameServer::factsOf(int64_t player) const {
  const auto found = otherPlayersFacts_.find(player);
  return player == currentPlayer_            ? playerFacts
         : found == otherPlayersFacts_.end() ? Value()
                                             : found->second;
}

int64_t GameServer::playerOf(int client) const {
  const auto found = clients_.find(client);
  return found == clients_.end() ? 0 : found->second.player;
}

int GameServer::clientOf(int64_t player) const {
  const auto found = std::ranges::find_if(
      clients_, [&](const auto& entry) { return entry.second.player == player; });
  return found == clients_.end() ? 0 : found->first;
}

// --- Placeholders and facts ---

Value GameServer::placeholderValue(const std::string& placeholder) const {
  // A placeholder is a name, then optionally +n, -n or >=n, then optionally a bar and a fallback.
  // In "today.number+2|1" the name is "today.number", the operand 2 and the fallback 1. Names
  // can't contain +, - or >, since the first of these ends the name.
  const size_t barIndex = placeholder.find('|');
  const std::string expression = placeholder.substr(0, barIndex);
  const size_t operatorIndex = std::min(expression.find_first_of("+->"), expression.size());
  const std::string name = expression.substr(0, operatorIndex),
                    operation = expression.substr(operatorIndex);
  const bool isComparison = operation.starts_with(">=");
  const auto operand = int64_t(toNumber(operation.substr(isComparison ? 2 : 0)));
  // The operand counts seconds here, so "now+60" is a minute from now in milliseconds.
  if (name == "now") return wallMillis() + 1000 * operand;
  // The start of the next local day. currentDay() counts local days, so the offset is subtracted
  // to get back to UTC.
  if (name == "midnight")
    return (currentDay() + 1) * kMillisPerDay - utcOffsetMillis() + 1000 * operand;
  if (name == "player") return playerId();

  const auto path = split(name, ".");
  Value request = lastRequestRecord;
  request.setSchema(nullptr);  // so that has() doesn't log unknown fields
  // A field of the request hides a fact with the same name. The rest of the path leads down from
  // there.
  Value value = request.has(path[0]) ? request[path[0]] : playerFacts[path[0]];
  for (size_t i = 1; i < path.size(); ++i) value = Value(value[path[i]]);
  // A name that is neither in the request nor a fact may be an item, of which the player has 0 if
  // it isn't in his inventory.
  if (const int itemId = idOf(name); value.isNull() && itemId) {
    const auto inventory = inventories.find(playerId());
    value = inventory != inventories.end() && inventory->second.contains(itemId)
                ? inventory->second.at(itemId)
                : 0;
  }
  if (value.isNull() && barIndex != placeholder.npos) {
    // The fallback is another placeholder if it starts with "$", otherwise JSON.
    const std::string fallback = placeholder.substr(barIndex + 1);
    value = fallback.starts_with("$") ? placeholderValue(fallback.substr(1))
                                      : parseJson(fallback, "$" + placeholder);
  }
  // A comparison gives 1 or 0. Without an operand the value passes unchanged, so it may also be
  // text, a list or a record. For a value of 3, "+2" gives 5 and ">=3" gives 1.
  if (isComparison) return int(value.toInt() >= operand);
  return operand ? value.toInt() + operand : value;
}

// Returns a copy in which texts with "$" are replaced by their values and names with "@" by their
// ids, at any depth. Whatever turns out null is left out of its list or record, so a file can make
// a field optional. An unknown "@" name throws.
Value GameServer::fillPlaceholders(const Value& original) const {
  if (original.isText()) {
    const std::string text = original.toText();
    if (text.starts_with("$")) return placeholderValue(text.substr(1));
    if (!text.starts_with("@")) return original;
    if (const int id = idOf(text.substr(1))) return id;
    throw std::runtime_error("grow-ids.tsv and fish-types.tsv don't contain " + text.substr(1));
  }
  if (original.isList()) {
    Value items = Value::list();
    for (const Value& item : original)
      if (Value value = fillPlaceholders(item); !value.isNull()) items.push(std::move(value));
    return items;
  }
  if (!original.isRecord()) return original;
  Value record = Value::record();
  for (const Field& field : original.fields())
    if (Value value = fillPlaceholders(field.value); !value.isNull())
      record.set(field.name, std::move(value));
  return record;
}

// Names of items set a count in the inventory, other names set a fact. The values replace the old
// ones: with 100 gold, a file adds 50 by writing "$GOLD+50", which has already become 150 here.
void GameServer::storeFactsAndItems(const Value& newFacts) {
  for (const Field& fact : newFacts.fields())
    if (const int itemId = idOf(fact.name))
      inventories[playerId()][itemId] = fact.value.toInt();
    else
      factAt(std::string(fact.name)) = fact.value;
}

// Follows a path with dots through the facts. A key with "$" is replaced by its value, for example
// by an id from the request. Such a key can't contain a dot itself, because the path is split
// first.
Value& GameServer::factAt(const std::string& path) {
  Value* fact = &playerFacts;
  for (const std::string& key : split(path, "."))
    fact = &fact->at(key.starts_with("$") ? placeholderValue(key.substr(1)).toText() : key);
  return *fact;
}

Value GameServer::repliesFromFile(const std::string& request) const {
  const std::string path = dataFolder + "/answers/" + request;
  // A file for the current activity type wins over the general one: for type 3, "name-3.json" is
  // tried before "name.json". Without either file the result is null.
  for (const std::string& suffix : {"-" + placeholderValue("activityType").toText(), std::string()})
    if (files().exists(path + suffix + ".json"))
      return fillPlaceholders(files().readJson(path + suffix + ".json"));
  return {};
}

// --- Requests and replies ---

Value GameServer::emptyReply(const std::string& request) const {
  const std::string replyName = upper(request) + "_ACKC";
  // A request without a matching reply message gets nothing, not even an empty reply.
  if (!messageCodec_.has(replyName)) return Value::record();
  logInfo("peer/answers/%s.json doesn't exist: sending an empty reply", request.c_str());
  return {{internedFieldName(replyName), Value::record()}};
}

void GameServer::handleRequest(int client, int messageId, std::string_view body) {
  const auto [messageName, record] = messageCodec_.unpack(messageId, body);
  if (messageName.empty()) return;
  // Drops the last part of the message name, so TASK_INFO_REQ would become task_info.
  const std::string request = lower(messageName.substr(0, messageName.rfind('_')));
  ++requestCounts[request];
  // Kept because placeholders in the reply file can name fields of the request.
  lastRequestRecord = record;
  if (onRequest) onRequest(request, record);
  if (isSilent) return;
  if (const std::string unknownId = offeredIds_.findUnknownId(record); !unknownId.empty())
    return logError("%s gets no reply: the server has never offered %s", request.c_str(),
                    unknownId.c_str());
  // Must precede playerId(), which depends on the current client.
  currentClient_ = client;
  setCurrentPlayer(playerId());
  if (const auto found = claimConditions.find(request);
      found != claimConditions.end() && !found->second(lastRequestRecord))
    return logError("%s gets no reply: the player can't claim this reward yet", request.c_str());
  // The placeholders are filled before the new facts are stored, so both the replies and "then"
  // are computed from the state before this request.
  Value replies = repliesFromFile(request);
  const Value newFacts = replies["then"], replyIfRepeated = replies["again"],
              previousFacts = playerFacts;
  // The state to compare with later, when giveWonItemsAndAddTotals looks for changed counts.
  previousInventory_ = inventories[playerId()];
  storeFactsAndItems(newFacts);
  // Both are removed before the replies are used, so that the first field left is a real message.
  replies.erase("then");
  replies.erase("again");
  // If storing the facts changed none of them, the request is taken for a repetition, and "again"
  // is sent under the name of the first reply. Changed item counts don't matter for this.
  if (replyIfRepeated && playerFacts == previousFacts)
    replies = {{replies.fields().front().name, replyIfRepeated}};
  else if (const auto handler = handlers.find(request); handler != handlers.end())
    replies = handler->second(lastRequestRecord, std::move(replies));
  else if (replies.isNull())
    replies = emptyReply(request);
  else if (!newFacts.isNull())
    replies = giveWonItemsAndAddTotals(std::move(replies));
  replies = mood_.arrangeReplies(std::move(replies));
  for (const Field& reply : replies.fields()) push(client, reply.name, reply.value);
}

void GameServer::setMood(const std::string& words) {
  mood_ = Mood(words);
  mood_.isSlow ? setLag(0.1, 0.8) : setLag(0, 0);
}

// Wraps a handler that changes items or wins some. The snapshot is taken again just before it
// runs, so the totals show what the handler itself changed.
GameServer::Handler GameServer::withInventoryUpdate(Handler handler) {
  return [this, handler = std::move(handler)](const Value& request, Value replies) {
    previousInventory_ = inventories[playerId()];
    return giveWonItemsAndAddTotals(handler(request, std::move(replies)));
  };
}

Value GameServer::withNewItemCounts(Value replies) {
  return mood_.arrangeReplies(giveWonItemsAndAddTotals(std::move(replies)));
}

// Books the items that the replies announce as won, and appends a message with the new totals of
// the changed items.
Value GameServer::giveWonItemsAndAddTotals(Value replies) {
  const auto previousAmount = [&](int id) {
    return previousInventory_.contains(id) ? previousInventory_.at(id) : 0;
  };
  Inventory& inventory = inventories[playerId()];
  Inventory wonAmounts;
  for (const Field& reply : replies.fields())
    for (const Value& item : wonItems(reply.value))
      wonAmounts[int(item["growId"].toInt())] += item["value"].toInt();
  // An amount that differs from the snapshot has already been booked by the facts or the handler,
  // and mustn't be added twice. With 100 gold before and a win of 50, a count of 100 becomes 150,
  // but a count of 150 stays.
  for (const auto& [id, amount] : wonAmounts)
    if (inventory[id] == previousAmount(id)) addItem(inventory, id, amount);
  Value newTotals = Value::list();
  // Lists what has changed. In the mood without totals, an item is left out if its change equals
  // the win that the replies already show.
  for (const auto& [id, amount] : inventory)
    if (amount != previousAmount(id) &&
        !(mood_.totals == Mood::Totals::Never && amount - previousAmount(id) == wonAmounts[id]))
      newTotals.push({{"growId", id}, {"value", amount}});
  if (!newTotals.empty()) replies.set("PUSH_UPDATE_GROW_ACKC", {{"growList", newTotals}});
  return replies;
}

void GameServer::push(int client, std::string_view messageName, const Value& record) {
  // The ids are taken from the record before the mood alters it. handleRequest later ignores
  // requests with ids that were not offered.
  offeredIds_.addFrom(messageName, record);
  send(client, messageCodec_.pack(messageName, mood_.applyTo(record)));
}

void GameServer::push(std::string_view messageName, const Value& record) {
  // The loop below switches clients and players, so both are put back afterwards. Otherwise a
  // request in progress would go on with the wrong player.
  const int previousClient = currentClient_;
  const int64_t previousPlayer = currentPlayer_;
  for (const auto& [client, connection] : clients_) {
    currentClient_ = client;  // the record may contain placeholders for what this player owns
    setCurrentPlayer(playerId());
    push(client, messageName, fillPlaceholders(record));
  }
  currentClient_ = previousClient;
  setCurrentPlayer(previousPlayer);
}

// Skips the codec, the mood and the record of offered ids, but not the delay.
void GameServer::sendRaw(std::string_view bytes) {
  for (const auto& [client, connection] : clients_) send(client, std::string(bytes));
}

void GameServer::send(int client, std::string bytes) {
  const auto found = clients_.find(client);
  if (found == clients_.end() || !tcpServer_) return;
  auto& queue = found->second.delayedMessages;
  // Without a delay a message still has to queue behind earlier ones, or it would overtake them.
  if (delayRange_.second <= 0 && queue.empty()) return tcpServer_->send(client, bytes);
  const double sendAt =
      steadySeconds() +
      std::uniform_real_distribution(delayRange_.first, delayRange_.second)(randomGenerator_);
  // A message isn't sent before the one ahead of it: if the last is due at 10.7 and this one drew
  // 10.3, it waits until 10.7. This keeps the queue sorted, as poll() needs.
  queue.emplace_back(queue.empty() ? sendAt : std::max(sendAt, queue.back().first),
                     std::move(bytes));
}
