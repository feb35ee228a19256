// Lists of items, {growId, value} each: what is owned, won or paid. The server sends them in other
// shapes; all become items once, where they arrive.
#pragma once

#include <string_view>

#include "engine/core/Value.h"

// Of lists that travel in parallel: as many items as the shorter one has.
Value itemsOf(const Value& ids, const Value& values);
inline Value itemsOf(const Value& record) { return itemsOf(record["growId"], record["growValue"]); }

bool isPosted(int64_t growId);  // real goods, which come by mail

int64_t countOf(const Value& items, int growId);  // all heaps of it together

Value firstFew(Value list, size_t most);        // where there is no room for more
Value withFewItems(Value record, size_t most);  // the same for what is in a record

// Of an award text, "100001,500;100010,3": one item a pair, equal ids apart. A count of -9
// is for ever; what is no pair of numbers is no item.
Value awardItems(std::string_view text);

// What a reply says was won, under whichever of the server's names. What the player has then, next
// to that, is no item.
Value wonItems(const Value& reply);
