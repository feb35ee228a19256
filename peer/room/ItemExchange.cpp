/*
 * Changes item counts in an inventory and writes the same ids and amounts into two parallel lists
 * for a message, where equal positions belong together. An exchange is worked out on a copy that
 * replaces the inventory only when every change has passed, while items without a price are added
 * directly.
 */
#include "peer/room/ItemExchange.h"

Value exchangeItems(Inventory& inventory, const ItemChanges& changes) {
  Inventory newInventory = inventory;
  Value reply{{"addGrowId", Value::list()}, {"addGrowValue", Value::list()}};
  for (const auto& [id, change] : changes) {
    // Changes add up in order, so an id may occur twice: with 5 of an item, -3 and -3 fail at the
    // second one, at -1. Only a negative change can fail, so a gain is accepted even if the count
    // stays below zero.
    if ((newInventory[id] += change) < 0 && change < 0) return {};
    reply.at("addGrowId").push(id);
    reply.at("addGrowValue").push(change);
  }
  inventory = std::move(newInventory);
  return reply;
}

void addAndListItems(Inventory& inventory, const Items& items, Value& message, const char* idsField,
                     const char* countsField) {
  for (const auto& [name, count] : items) {
    inventory[idOf(name)] += count;
    // The message is only appended to, so entries that are already in its lists stay in front.
    message.at(idsField).push(idOf(name));
    message.at(countsField).push(count);
  }
}
