/*
 * Applies changes to a purse and lists them for the client, as ids and counts that match by
 * position.
 */
#include "peer/room/Trade.h"

Value trade(Counts& purse, const Changes& changes) {
  Counts after = purse;
  Value reply{{"addGrowId", Value::list()}, {"addGrowValue", Value::list()}};
  for (const auto& [id, count] : changes) {
    // Works on a copy, so a refusal leaves the purse untouched: with 5 owned, a change of -10
    // returns an empty value.
    if ((after[id] += count) < 0 && count < 0) return {};
    reply.at("addGrowId").push(id);
    reply.at("addGrowValue").push(count);
  }
  purse = std::move(after);
  return reply;
}

void bring(Counts& purse, const Things& things, Value& news, const char* ids, const char* counts) {
  for (const auto& [name, count] : things) {
    purse[idOf(name)] += count;
    news.at(ids).push(idOf(name));
    news.at(counts).push(count);
  }
}
