#include "peer/GameServer.h"

#include <algorithm>
#include <cstdlib>

#include "engine/core/Clock.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/file/Json.h"
#include "module/public/script/utils/Items.h"

namespace {

constexpr int64_t kBeijingOffset = 8 * kMillisPerHour;

int64_t today() { return (wallMillis() + kBeijingOffset) / kMillisPerDay; }

}  // namespace

GameServer::GameServer(std::string folder, int port) : folder(std::move(folder)), port_(port) {
  if (const char* mood = std::getenv("MOOD")) setMood(mood);
  start();
}

void GameServer::start() {
  if (server_) return;
  server_ = std::make_unique<TcpServer>(port_);
  port_ = server_->port();
  server_->onConnected = [this](int client) { clients_[client]; };
  server_->onClosed = [this](int client) { removeClient(client); };
  server_->onData = [this](int client, std::string_view bytes) {
    clients_[client].reader.take(bytes, [=, this](int id, std::string_view body) {
      // Otherwise a bad request would be read again.
      guarded([&] { handleRequest(client, id, body); });
    });
  };
}

void GameServer::stop() {
  server_.reset();
  for (const auto& [client, state] : std::exchange(clients_, {}))
    if (onDisconnected) onDisconnected(client);
}

void GameServer::poll() {
  if (!server_) return;
  for (auto& [client, state] : clients_)
    for (; !state.delayedMessages.empty() && state.delayedMessages.front().first <= steadySeconds();
         state.delayedMessages.pop_front())
      server_->send(client, state.delayedMessages.front().second);
  server_->poll();
}

void GameServer::removeClient(int client) {
  if (onDisconnected) onDisconnected(client);
  clients_.erase(client);
}

void GameServer::logIn(int64_t player) {
  if (const int previousClient = clientOf(player);
      previousClient && previousClient != currentClient_) {
    server_->close(previousClient);
    removeClient(previousClient);
  }
  setCurrentPlayer(player);
  clients_[currentClient_].player = player;
}

void GameServer::setCurrentPlayer(int64_t player) {
  if (player != currentPlayer_) {
    otherFacts_[currentPlayer_] = facts;
    facts = otherFacts_[otherFacts_.contains(player) ? player : 0];
    currentPlayer_ = player;
  }
  const Value last = facts["today"];
  if (last["day"] == today()) return;
  if (!last["day"])  // a new player
    return facts.at("today").merge({{"day", today()}, {"number", last["number"].toInt(1)}});
  const int64_t passed = today() - last["day"].toInt();
  facts.set("today", {{"day", today()}, {"number", last["number"].toInt(1) + passed}});
  const Value update = repliesFromFile("update_info");  // its "then" resets the daily counts
  if (Inventory& inventory = inventories[player]; !inventory.empty())
    for (const Field& count : update["then"].fields())
      inventory[idOf(count.name)] = count.value.toInt();
  if (const int client = clientOf(player))
    push(client, "UPDATE_INFO_ACKC", update["UPDATE_INFO_ACKC"]);
}

Value GameServer::factsOf(int64_t player) const {
  const auto found = otherFacts_.find(player);
  return player == currentPlayer_ ? facts : found == otherFacts_.end() ? Value() : found->second;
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
  const size_t bar = placeholder.find('|');
  const std::string first = placeholder.substr(0, bar);
  const size_t sign = std::min(first.find_first_of("+->"), first.size());
  const std::string name = first.substr(0, sign), change = first.substr(sign);
  const bool isComparison = change.starts_with(">=");
  const auto number = int64_t(toNumber(change.substr(isComparison ? 2 : 0)));
  if (name == "now") return wallMillis() + 1000 * number;
  if (name == "midnight") return (today() + 1) * kMillisPerDay - kBeijingOffset + 1000 * number;
  if (name == "player") return player();

  const auto path = split(name, ".");
  Value request = lastRequest;
  request.setSchema(nullptr);  // so that has() doesn't log unknown fields
  Value value = request.has(path[0]) ? request[path[0]] : facts[path[0]];
  for (size_t i = 1; i < path.size(); ++i) value = Value(value[path[i]]);
  if (const int itemId = idOf(name); value.isNull() && itemId) {
    const auto inventory = inventories.find(player());
    value = inventory != inventories.end() && inventory->second.contains(itemId)
                ? inventory->second.at(itemId)
                : 0;
  }
  if (value.isNull() && bar != placeholder.npos) {
    const std::string otherwise = placeholder.substr(bar + 1);
    value = otherwise.starts_with("$") ? placeholderValue(otherwise.substr(1))
                                       : parseJson(otherwise, "$" + placeholder);
  }
  if (isComparison) return int(value.toInt() >= number);
  return number ? value.toInt() + number : value;
}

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

void GameServer::storeFacts(const Value& newFacts) {
  for (const Field& fact : newFacts.fields())
    if (const int itemId = idOf(fact.name))
      inventories[player()][itemId] = fact.value.toInt();
    else
      factAt(std::string(fact.name)) = fact.value;
}

Value& GameServer::factAt(const std::string& name) {
  Value* fact = &facts;
  for (const std::string& key : split(name, "."))
    fact = &fact->at(key.starts_with("$") ? placeholderValue(key.substr(1)).toText() : key);
  return *fact;
}

Value GameServer::repliesFromFile(const std::string& request) const {
  const std::string path = folder + "/answers/" + request;
  for (const std::string& suffix : {"-" + placeholderValue("activityType").toText(), std::string()})
    if (files().exists(path + suffix + ".json"))
      return fillPlaceholders(files().readJson(path + suffix + ".json"));
  return {};
}

// --- Requests and replies ---

Value GameServer::emptyReply(const std::string& request) const {
  const std::string replyName = upper(request) + "_ACKC";
  if (!messages_.has(replyName)) return Value::record();
  logInfo("peer/answers/%s.json doesn't exist: sending an empty reply", request.c_str());
  return {{fieldName(replyName), Value::record()}};
}

void GameServer::handleRequest(int client, int id, std::string_view body) {
  const auto [name, record] = messages_.unpack(id, body);
  if (name.empty()) return;
  const std::string request = lower(name.substr(0, name.rfind('_')));
  ++requestCounts[request];
  lastRequest = record;
  if (onRequest) onRequest(request, record);
  if (isSilent) return;
  if (const std::string unknownId = offeredIds_.findUnknown(record); !unknownId.empty())
    return logError("%s gets no reply: the server has never offered %s", request.c_str(),
                    unknownId.c_str());
  currentClient_ = client;
  setCurrentPlayer(player());
  if (const auto found = conditions.find(request);
      found != conditions.end() && !found->second(lastRequest))
    return logError("%s gets no reply: the player can't claim this reward yet", request.c_str());
  Value replies = repliesFromFile(request);
  const Value then = replies["then"], again = replies["again"], previousFacts = facts;
  previousInventory_ = inventories[player()];
  storeFacts(then);
  replies.erase("then");
  replies.erase("again");
  if (again && facts == previousFacts)
    replies = {{replies.fields().front().name, again}};
  else if (const auto handler = handlers.find(request); handler != handlers.end())
    replies = handler->second(lastRequest, std::move(replies));
  else if (replies.isNull())
    replies = emptyReply(request);
  else if (!then.isNull())
    replies = applyAccounting(std::move(replies));
  replies = mood_.order(std::move(replies));
  for (const Field& reply : replies.fields()) push(client, reply.name, reply.value);
}

void GameServer::setMood(const std::string& words) {
  mood_ = Mood(words);
  mood_.isSlow ? setLag(0.1, 0.8) : setLag(0, 0);
}

GameServer::Handler GameServer::withAccounting(Handler handler) {
  return [this, handler = std::move(handler)](const Value& request, Value replies) {
    previousInventory_ = inventories[player()];
    return applyAccounting(handler(request, std::move(replies)));
  };
}

Value GameServer::withTotals(Value reply) { return mood_.order(applyAccounting(std::move(reply))); }

Value GameServer::applyAccounting(Value replies) {
  const auto previousAmount = [&](int id) {
    return previousInventory_.contains(id) ? previousInventory_.at(id) : 0;
  };
  Inventory& inventory = inventories[player()];
  Inventory wonAmounts;
  for (const Field& reply : replies.fields())
    for (const Value& item : wonItems(reply.value))
      wonAmounts[int(item["growId"].toInt())] += item["value"].toInt();
  for (const auto& [id, amount] : wonAmounts)
    if (inventory[id] == previousAmount(id)) addItem(inventory, id, amount);
  Value newTotals = Value::list();
  for (const auto& [id, amount] : inventory)
    if (amount != previousAmount(id) &&
        !(mood_.totals == Mood::Totals::Never && amount - previousAmount(id) == wonAmounts[id]))
      newTotals.push({{"growId", id}, {"value", amount}});
  if (!newTotals.empty()) replies.set("PUSH_UPDATE_GROW_ACKC", {{"growList", newTotals}});
  return replies;
}

void GameServer::push(int client, std::string_view message, const Value& record) {
  offeredIds_.addFrom(message, record);
  send(client, messages_.pack(message, mood_.applyTo(record)));
}

void GameServer::push(std::string_view message, const Value& record) {
  const int previousClient = currentClient_;
  const int64_t previousPlayer = currentPlayer_;
  for (const auto& [client, state] : clients_) {
    currentClient_ = client;  // the record may contain placeholders for what this player owns
    setCurrentPlayer(player());
    push(client, message, fillPlaceholders(record));
  }
  currentClient_ = previousClient;
  setCurrentPlayer(previousPlayer);
}

void GameServer::sendRaw(std::string_view bytes) {
  for (const auto& [client, state] : clients_) send(client, std::string(bytes));
}

void GameServer::send(int client, std::string bytes) {
  const auto found = clients_.find(client);
  if (found == clients_.end() || !server_) return;
  auto& queue = found->second.delayedMessages;
  if (delayRange_.second <= 0 && queue.empty()) return server_->send(client, bytes);
  const double sendAt =
      steadySeconds() +
      std::uniform_real_distribution(delayRange_.first, delayRange_.second)(randomGenerator_);
  queue.emplace_back(queue.empty() ? sendAt : std::max(sendAt, queue.back().first),
                     std::move(bytes));
}
