#include "module/public/script/utils/Items.h"

#include <algorithm>

#include "engine/core/Text.h"

Value itemsOf(const Value& ids, const Value& values) {
  Value items = Value::list();
  for (size_t i = 0; i < std::min(ids.size(), values.size()); ++i)
    items.push({{"growId", ids[i].toInt()}, {"value", values[i].toInt()}});
  return items;
}

Value awardItems(std::string_view text) {
  Value items = Value::list();
  for (const std::string& pair : split(text, ";")) {
    const auto parts = split(pair, ",");
    if (parts.size() != 2) continue;
    const int64_t id = Value(trim(parts[0])).toInt(), count = Value(trim(parts[1])).toInt();
    if (id && count) items.push({{"growId", id}, {"value", count}});
  }
  return items;
}
