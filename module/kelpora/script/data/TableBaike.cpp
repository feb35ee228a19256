/*
 * Builds both lists of the encyclopaedia in the constructor, joining the ids in the baike table
 * with the records of TableFish, which must therefore be loaded first. Values are copied, so the
 * entries don't refer to the fish table later.
 */
#include "module/kelpora/script/data/TableBaike.h"

#include "engine/core/Log.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/TableRows.h"

namespace {

// A special fish may have no FishKind. Its entry then contains the name.
BaikeEntry entryOf(const TableFish& fishTable, const Value& id, const Value& record = {}) {
  BaikeEntry entry{.picture = "baike/" + id.toText() + ".png",
                   .name = record["name"].toText(),
                   .des = record["des"].toText()};
  if (const FishKind* kind = fishTable.getRecordById(int(id.toInt()))) {
    // A name in the baike record wins over the one in fish.json. Entries of "allfish" come without
    // a record and get theirs here.
    if (entry.name.empty()) entry.name = kind->chinesename;
    entry.fishKindId = kind->id;
    entry.baseValue = kind->baseValue;
    entry.rank = kind->rank;
  }
  // Only logs: the entry is still returned and listed, with an empty name.
  if (entry.name.empty())
    logError("baike.json: fish %s needs a \"name\", because fish.json doesn't have this fish",
             id.toText().c_str());
  return entry;
}

}  // namespace

TableBaike::TableBaike(const TableFish& fishTable) {
  const Value lists = readTable("baike");
  for (const Value& id : lists["allfish"]) allfish.push_back(entryOf(fishTable, id));
  for (const Value& record : lists["specialfish"])
    specialfish.push_back(entryOf(fishTable, record["fishId"], record));
}
