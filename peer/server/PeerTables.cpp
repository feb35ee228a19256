/*
 * Looks up rows in the JSON tables of the lobby and the fishing game; the files are requested
 * through files() at each call.
 */
#include "peer/server/PeerTables.h"

#include "engine/file/Files.h"

namespace {

// Returns the first match, so a later row with the same id is ignored.
Value findRow(const Value& rows, const char* key, const Value& id) {
  for (const Value& row : rows)
    if (row[key] == id) return row;
  return {};
}

}  // namespace

Value lobbyTable(const std::string& name) {
  // "GameVip" reads GameVip_config.json and takes its field "GameVipList".
  return files().readJson("hall2/res/json/" + name + "_config.json")[name + "List"];
}

Value lobbyRow(const std::string& table, const char* key, const Value& id) {
  return findRow(lobbyTable(table), key, id);
}

Value shopGoods(const Value& shopId) { return lobbyRow("GameShop", "shopId", shopId); }

Value roomTable(const std::string& name) {
  return files().readJson("kelpora/res/kelporaconfig/" + name + ".json");
}

Value roomRow(const std::string& table, const char* key, const Value& id) {
  return findRow(roomTable(table), key, id);
}
