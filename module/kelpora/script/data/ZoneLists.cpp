/*
 * Reads three tables once and serves their contents: the exchanges as typed rows, the rewards and
 * rules by name. The latter two are kept as raw JSON and converted at each call.
 */
#include "module/kelpora/script/data/ZoneLists.h"

#include "module/kelpora/script/data/Prices.h"
#include "module/kelpora/script/data/TableRows.h"

template <>
const Columns<ColorExchange>& columns<ColorExchange>() {
  // cards and reward are Value cells, so {"GOLD": 500} becomes a list of {growId, value}, which is
  // what canAfford gets.
  static const Columns<ColorExchange> all{{"typeId", &ColorExchange::typeId},
                                          {"cards", &ColorExchange::cards},
                                          {"reward", &ColorExchange::reward}};
  return all;
}

bool ColorExchange::isAffordable() const { return canAfford(cards); }

ZoneLists::ZoneLists()
    : colorExchanges(readRows<ColorExchange>("color-exchange")),
      rewards_(readTable("rewards")),
      rules_(readTable("rules")) {}

Value ZoneLists::rewards(std::string_view name) const {
  Value items;
  // The raw table has item names as keys. They are looked up again at each call, so an unknown
  // name is logged each time.
  readCell(rewards_[name], items);
  return items;
}

std::vector<std::string> ZoneLists::rules(std::string_view name) const {
  std::vector<std::string> lines;
  for (const Value& line : rules_[name]) lines.push_back(line.toText());
  return lines;
}
