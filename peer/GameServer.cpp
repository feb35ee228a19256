#include "peer/GameServer.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "module/config/Paths.h"

namespace {

int growId(const std::string& name) {
  for (const std::string& line : split(files().read("game/res/grow-ids.tsv").value_or(""), "\n"))
    if (line.ends_with("\t" + name)) return int(toNumber(line.substr(0, line.find('\t'))));
  throw std::runtime_error("nothing is counted as " + name);
}

// Puts in what a file could not know.
Value filled(const Value& answer, const Value& known) {
  if (answer.isText() && answer.toText().starts_with("@")) return growId(answer.toText().substr(1));
  if (answer.isText() && answer.toText().starts_with("$")) {
    const std::string name = answer.toText().substr(1);
    if (!name.starts_with("now")) return known[name];
    return wallMillis() + 1000 * int64_t(toNumber(name.substr(3)));
  }
  if (answer.isList()) {
    Value items = Value::list();
    for (const Value& item : answer)
      if (Value value = filled(item, known); !value.isNull()) items.push(std::move(value));
    return items;
  }
  if (!answer.isRecord()) return answer;
  Value record = Value::record();
  for (const Field& field : answer.fields())
    if (Value value = filled(field.value, known); !value.isNull())
      record.set(field.name, std::move(value));
  return record;
}

}  // namespace

GameServer::GameServer(std::string answersFolder, int port)
    : answers_(std::move(answersFolder)), port_(port) {
  const std::string modules = paths().module;
  for (const std::string& file : files().list(modules)) {
    if (!file.ends_with(".ids")) continue;
    const std::string set = withEnding(file.substr(modules.size()), ".pb");
    types_.load(set);
    tables_.emplace_back(set);
  }
  comeUp();
}

void GameServer::comeUp() {
  if (server_) return;
  server_ = std::make_unique<TcpServer>(port_);
  port_ = server_->port();
  server_->onConnected = [this](int client) { clients_[client]; };
  server_->onClosed = [this](int client) { clients_.erase(client); };
  server_->onData = [this](int client, std::string_view bytes) {
    clients_[client].take(bytes,
                          [=, this](int id, std::string_view body) { answer(client, id, body); });
  };
}

void GameServer::goDown() {
  server_.reset();
  clients_.clear();
}

void GameServer::poll() {
  if (server_) server_->poll();
}

Value GameServer::answersTo(const std::string& request) const {
  const std::string file = answers_ + "/" + request + ".json";
  Value known = facts;
  known.merge(lastRequest);
  return files().exists(file) ? filled(files().readJson(file), known) : Value::record();
}

void GameServer::answer(int client, int id, std::string_view body) {
  for (const MessageTable& table : tables_) {
    if (!table.has(id)) continue;
    const std::string name = table.names().at(id), request = lower(name.substr(0, name.rfind('_')));
    ++asked[request];
    lastRequest = types_.decode(table.fullName(id), body).value_or(Value());
    if (silent) return;
    Value replies = answersTo(request);
    facts.merge(replies["then"]);
    replies.erase("then");
    if (const auto rule = rules.find(request); rule != rules.end())
      replies = rule->second(lastRequest, std::move(replies));
    for (const Field& reply : replies.fields()) send(client, reply.name, reply.value);
    return;
  }
  logError("the stand-in server knows no request %d", id);
}

void GameServer::send(int client, std::string_view message, const Value& record) {
  for (const MessageTable& table : tables_)
    if (const int id = table.idOf(message)) {
      if (const auto body = types_.encode(table.fullName(id), record))
        server_->send(client, packFrame(id, *body));
      return;
    }
  logError("the stand-in server knows no message %.*s", int(message.size()), message.data());
}

void GameServer::push(std::string_view message, const Value& record) {
  for (const auto& [client, reader] : clients_) send(client, message, filled(record, facts));
}

void GameServer::sendRaw(std::string_view bytes) {
  for (const auto& [client, reader] : clients_) server_->send(client, bytes);
}
