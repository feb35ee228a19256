#include "peer/PeerTables.h"

#include "engine/file/Files.h"

Value lobbyTable(const std::string& name) {
  return files().readJson("hall2/res/json/" + name + "_config.json")[name + "List"];
}

Value lobbyRow(const std::string& table, const char* key, const Value& id) {
  for (const Value& row : lobbyTable(table))
    if (row[key] == id) return row;
  return {};
}

Value roomTable(const std::string& name) {
  return files().readJson("kelpora/res/kelporaconfig/" + name + ".json");
}
