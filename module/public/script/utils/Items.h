// Lists of items: records {growId, value} for what a player owns, wins or pays. The server sends
// items in several formats. Convert them with these functions when they arrive.
#pragma once

#include <string_view>

#include "engine/core/Value.h"

// Converts two parallel lists. If one is shorter, its length is used.
Value itemsOf(const Value& ids, const Value& amounts);
inline Value itemsOf(const Value& record) { return itemsOf(record["growId"], record["growValue"]); }

bool isPhysicalItem(int64_t growId);  // real goods, which are sent by post

int64_t amountOf(const Value& items, int growId);  // the sum, if the list has several entries of it

Value mergeItems(const Value& items);  // adds up items of the same kind, and keeps their order
Value firstFew(Value list, size_t maxCount);         // removes the rest
Value withItemLimit(Value record, size_t maxCount);  // the same for the items in a record

// Converts an award text such as "100001,500;100010,3". Entries with the same id aren't combined. A
// count of -9 means permanently. Invalid entries are skipped.
Value parseAwardItems(std::string_view text);

// The items that a reply reports as won, whatever its fields are called. Totals in the same reply,
// which say what the player owns now, are ignored.
Value wonItems(const Value& reply);
