/*
 * Counts what a player owns and finds item ids by name. Both tasks read tables: idOf builds its
 * own from two files, while addItem looks up the item's row to tell whether its count is an amount
 * or an end time.
 */
#include "peer/server/Inventory.h"

#include <algorithm>
#include <string>

#include "engine/core/Clock.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "peer/server/PeerTables.h"

int idOf(std::string_view name) {
  static const auto ids = [] {
    std::map<std::string, int, std::less<>> idsByName;
    // The first entry for a name stays, so grow-ids.tsv wins over fish-types.tsv.
    for (const char* table : {"game/res/grow-ids.tsv", "kelpora/res/fish-types.tsv"})
      for (const std::string& line : split(files().read(table).value_or(""), "\n"))
        if (const size_t tab = line.find('\t'); tab != line.npos)
          idsByName.emplace(line.substr(tab + 1), int(toNumber(line)));
    return idsByName;
  }();
  const auto found = ids.find(name);
  return found == ids.end() ? int(toNumber(name)) : found->second;
}

void addItem(Inventory& inventory, int id, int64_t amount) {
  constexpr int kTimedType = 5, kBonusKind = 3, kPermanent = -9;
  const Value item = lobbyRow("item", "id", id);
  // With the time at 4000, adding 60 seconds turns an end of 5000 into 5060, but an expired 3000
  // into 4060.
  int64_t& total = inventory[id];
  // A bonus has the same type, but is only counted. Its end is stored as another item.
  if (item["type"] == kTimedType && item["type2"] != kBonusKind && total != kPermanent)
    total = std::max(total, wallMillis() / 1000);
  total = amount == kPermanent || total == kPermanent ? kPermanent : total + amount;
}
