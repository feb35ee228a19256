/*
 * Brings the item formats of the server into one form, a list of {growId, value}, and works on
 * such lists. wonItems() is the way in for whole replies: itemsAsSent() looks for parallel lists,
 * then for award texts, then for addGold, and stops at the first that yields items.
 */
#include "module/public/script/utils/Items.h"

#include <algorithm>

#include "engine/core/Schema.h"
#include "engine/core/Text.h"
#include "module/public/script/utils/Capped.h"

Value itemsOf(const Value& ids, const Value& amounts) {
  Value items = Value::list();
  for (size_t i = 0; i < std::min(ids.size(), amounts.size()); ++i)
    items.push({{"growId", ids[i].toInt()}, {"value", amounts[i].toInt()}});
  return items;
}

// The ids from 1000 to 9999.
bool isPhysicalItem(int64_t growId) { return 1000 <= growId && growId < 10000; }

int64_t amountOf(const Value& items, int growId) {
  int64_t amount = 0;
  for (const Value& item : items)
    if (item["growId"] == growId) amount += item["value"].toInt();
  return amount;
}

Value mergeItems(const Value& items) {
  Value mergedItems = Value::list();
  for (const Value& item : items) {
    // Looks for an earlier entry with the same id. Amounts 5 of A, 1 of B and 3 of A become 8 of A
    // and 1 of B, with A still in first place.
    size_t i = 0;
    while (i < mergedItems.size() && !(mergedItems[i]["growId"] == item["growId"])) ++i;
    if (i == mergedItems.size())
      mergedItems.push(item);
    else
      mergedItems.at(i).set("value", mergedItems[i]["value"].toInt() + item["value"].toInt());
  }
  return mergedItems;
}

Value firstFew(Value list, size_t maxCount) {
  while (list.size() > maxCount) list.eraseAt(list.size() - 1);
  return list;
}

// The amounts aren't shortened, since itemsOf() uses the length of the shorter list.
Value withItemLimit(Value record, size_t maxCount) {
  if (record["growId"].size() > maxCount)
    record.set("growId", firstFew(record["growId"], maxCount));
  return record;
}

Value parseAwardItems(std::string_view text) {
  Value items = Value::list();
  for (const std::string& pair : split(text, ";")) {
    const auto fields = split(pair, ",");
    if (fields.size() != 2) continue;
    const int64_t id = Value(trim(fields[0])).toInt(), amount = Value(trim(fields[1])).toInt();
    // Zero ids and zero amounts are dropped, but negative amounts stay, since -9 has a meaning.
    // The cap of 10^16 leaves room to add up hundreds of entries in 64 bits.
    if (id && amount) items.push({{"growId", id}, {"value", capped(amount)}});
  }
  return items;
}

namespace {

// Some fields hold a single value instead of a list; itemsOf() needs a list for its indexes.
Value asList(const Value& value) {
  return value.isList() || value.isNull() ? value : Value::list({value});
}

// Uses the first of these lists that the reply's type has, even if it is empty: the later ones may
// contain what the player owns now.
Value itemsAsSent(const Value& reply) {
  // The order matters: an earlier pair hides the later ones. Some id fields appear twice, with
  // different names for their amounts.
  constexpr struct {
    const char *idsField, *amountsField;
  } kFieldNames[] = {{"awardGrowId", "awardGrowCnt"},
                     {"awardGrowId", "awardGrowValue"},
                     {"addGrowId", "addGrowValue"},
                     {"awardItemIds", "awardItemNums"},
                     {"specialGrowId", "specialGrowValue"},
                     {"alreadyGrowId", "alreadyGrowValue"},
                     {"upgradeAwardId", "upgradeAwardCount"},
                     {"growIds", "growValues"},
                     {"growIds", "values"},
                     {"growId", "growValue"},
                     {"growId", "growCnt"}};
  const Schema* schema = reply.schema();
  const auto hasField = [&](const char* field) {
    // If there is a schema, it decides, whatever this reply contains.
    return schema ? schema->has(field) : reply.has(field);
  };
  for (const auto& [idsField, amountsField] : kFieldNames) {
    if (!hasField(idsField) || !hasField(amountsField)) continue;
    const Value items = itemsOf(asList(reply[idsField]), asList(reply[amountsField]));
    if (!items.empty()) return items;
    // An empty pair ends the search through the lists, but the texts and addGold below still get
    // their turn.
    break;
  }
  // A msg may also be an ordinary message. Without valid pairs of id and amount it gives an empty
  // list, and the search goes on.
  for (const char* field : {"rewards", "awards", "award", "msg"})
    if (const Value items = parseAwardItems(reply.has(field) ? reply[field].toText() : "");
        !items.empty())
      return items;
  if (reply.has("addGold")) return Value::list({{{"growId", 100001}, {"value", reply["addGold"]}}});
  return Value::list();
}

}  // namespace

// Zero amounts are removed only after the source is chosen. So a list with nothing but zeros still
// counts as found, and the result is empty.
Value wonItems(const Value& reply) {
  Value items = Value::list();
  for (const Value& item : itemsAsSent(reply))
    if (item["value"] != 0) items.push(item);
  return items;
}
