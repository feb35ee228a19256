#include "peer/room/ItemExchange.h"

Value exchangeItems(Inventory& purse, const Changes& changes) {
  Inventory after = purse;
  Value reply{{"addGrowId", Value::list()}, {"addGrowValue", Value::list()}};
  for (const auto& [id, count] : changes) {
    if ((after[id] += count) < 0 && count < 0) return {};
    reply.at("addGrowId").push(id);
    reply.at("addGrowValue").push(count);
  }
  purse = std::move(after);
  return reply;
}

void addItems(Inventory& purse, const Things& things, Value& message, const char* ids,
              const char* counts) {
  for (const auto& [name, count] : things) {
    purse[idOf(name)] += count;
    message.at(ids).push(idOf(name));
    message.at(counts).push(count);
  }
}
