#include "module/public/script/utils/Items.h"

#include <algorithm>

#include "engine/core/Schema.h"
#include "engine/core/Text.h"
#include "module/public/script/utils/Capped.h"

Value itemsOf(const Value& ids, const Value& values) {
  Value items = Value::list();
  for (size_t i = 0; i < std::min(ids.size(), values.size()); ++i)
    items.push({{"growId", ids[i].toInt()}, {"value", values[i].toInt()}});
  return items;
}

bool isRealGoods(int64_t growId) { return 1000 <= growId && growId < 10000; }

int64_t countOf(const Value& items, int growId) {
  int64_t count = 0;
  for (const Value& item : items)
    if (item["growId"] == growId) count += item["value"].toInt();
  return count;
}

Value firstFew(Value list, size_t most) {
  while (list.size() > most) list.eraseAt(list.size() - 1);
  return list;
}

Value withFewItems(Value record, size_t most) {
  if (record["growId"].size() > most) record.set("growId", firstFew(record["growId"], most));
  return record;
}

Value awardItems(std::string_view text) {
  Value items = Value::list();
  for (const std::string& pair : split(text, ";")) {
    const auto parts = split(pair, ",");
    if (parts.size() != 2) continue;
    const int64_t id = Value(trim(parts[0])).toInt(), count = Value(trim(parts[1])).toInt();
    if (id && count) items.push({{"growId", id}, {"value", capped(count)}});
  }
  return items;
}

namespace {

Value asList(const Value& value) {
  return value.isList() || value.isNull() ? value : Value::list({value});
}

// Uses the first of these lists that the reply's type has, even if it is empty: the later ones may
// contain what the player owns now.
Value itemsAsSent(const Value& reply) {
  constexpr struct {
    const char *ids, *values;
  } kLists[] = {{"awardGrowId", "awardGrowCnt"},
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
  const Schema* type = reply.schema();
  const auto knows = [&](const char* field) { return type ? type->has(field) : reply.has(field); };
  for (const auto& [ids, values] : kLists) {
    if (!knows(ids) || !knows(values)) continue;
    const Value items = itemsOf(asList(reply[ids]), asList(reply[values]));
    if (!items.empty()) return items;
    break;
  }
  for (const char* text : {"rewards", "awards", "award", "msg"})
    if (const Value items = awardItems(reply.has(text) ? reply[text].toText() : ""); !items.empty())
      return items;
  if (reply.has("addGold")) return Value::list({{{"growId", 100001}, {"value", reply["addGold"]}}});
  return Value::list();
}

}  // namespace

Value wonItems(const Value& reply) {
  Value won = Value::list();
  for (const Value& item : itemsAsSent(reply))
    if (item["value"] != 0) won.push(item);
  return won;
}
