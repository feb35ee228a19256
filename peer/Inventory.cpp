#include "peer/Inventory.h"

#include <algorithm>
#include <string>

#include "engine/core/Clock.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "peer/PeerTables.h"

int idOf(std::string_view name) {
  static const auto ids = [] {
    std::map<std::string, int, std::less<>> all;
    for (const char* table : {"game/res/grow-ids.tsv", "kelpora/res/fish-types.tsv"})
      for (const std::string& line : split(files().read(table).value_or(""), "\n"))
        if (const size_t tab = line.find('\t'); tab != line.npos)
          all.emplace(line.substr(tab + 1), int(toNumber(line)));
    return all;
  }();
  const auto found = ids.find(name);
  return found == ids.end() ? int(toNumber(name)) : found->second;
}

void addItem(Inventory& inventory, int id, int64_t more) {
  constexpr int kWorn = 5, kForEver = -9;
  int64_t& count = inventory[id];
  if (lobbyRow("item", "id", id)["type"] == kWorn && count != kForEver)
    count = std::max(count, wallMillis() / 1000);
  count = more == kForEver || count == kForEver ? kForEver : count + more;
}
