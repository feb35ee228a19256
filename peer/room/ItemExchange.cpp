#include "peer/room/ItemExchange.h"

Value exchangeItems(Inventory& inventory, const Changes& changes) {
  Inventory after = inventory;
  Value reply{{"addGrowId", Value::list()}, {"addGrowValue", Value::list()}};
  for (const auto& [id, count] : changes) {
    if ((after[id] += count) < 0 && count < 0) return {};
    reply.at("addGrowId").push(id);
    reply.at("addGrowValue").push(count);
  }
  inventory = std::move(after);
  return reply;
}

void addItems(Inventory& inventory, const Things& things, Value& message, const char* ids,
              const char* counts) {
  for (const auto& [name, count] : things) {
    inventory[idOf(name)] += count;
    message.at(ids).push(idOf(name));
    message.at(counts).push(count);
  }
}
