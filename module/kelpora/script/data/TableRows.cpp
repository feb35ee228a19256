/*
 * Turns the names in the JSON tables into numbers and lists of items, and loads the table files
 * for the templates in the header.
 */
#include "module/kelpora/script/data/TableRows.h"

#include <cctype>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/data/FishType.h"

void logUnknownName(std::string_view name) {
  logError("A table in kelporaconfig has the unknown name \"%s\": check its spelling.",
           std::string(name).c_str());
}

int numberForName(std::string_view name) {
  // Only text that starts with a digit is read as a number. The cast is needed because isdigit is
  // undefined for negative values, which a char of non-ASCII text can have.
  if (!name.empty() && std::isdigit(uint8_t(name[0]))) return int(toNumber(name));
  for (const auto& [knownName, number] : Grow::kNames)
    if (knownName == name) return number;
  for (const auto& [knownName, number] : FishType::kNames)
    if (knownName == name) return number;
  logUnknownName(name);
  return 0;
}

void readCell(const Value& value, Value& items) {
  items = Value::list();
  // An unknown name still adds an item, with growId 0.
  for (const auto& [name, count] : value.fields())
    items.push({{"growId", numberForName(name)}, {"value", count}});
}

Value readTable(std::string_view name) {
  return files().readJson("kelpora/res/kelporaconfig/" + std::string(name) + ".json");
}
