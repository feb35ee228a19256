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
  constexpr int kWearableType = 5, kPermanent = -9;
  int64_t& total = inventory[id];
  if (lobbyRow("item", "id", id)["type"] == kWearableType && total != kPermanent)
    total = std::max(total, wallMillis() / 1000);
  total = amount == kPermanent || total == kPermanent ? kPermanent : total + amount;
}
