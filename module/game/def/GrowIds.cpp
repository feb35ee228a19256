/*
 * Looks up numbers by name in a table that is read from its file on the first call and then kept.
 */
#include "module/game/def/GrowIds.h"

#include <map>

#include "engine/core/Errors.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"

namespace {

std::map<std::string, int, std::less<>> readTable() {
  std::map<std::string, int, std::less<>> ids;
  // A missing file gives an empty table, so every name throws. Lines without exactly two columns
  // are skipped, and the first of two equal names counts.
  for (const std::string& line : split(files().read("game/res/grow-ids.tsv").value_or(""), "\n"))
    if (const auto words = split(line, "\t"); words.size() == 2)
      ids.emplace(words[1], int(toNumber(words[0])));
  return ids;
}

}  // namespace

int growId(std::string_view name) {
  static const auto ids = readTable();
  if (const auto found = ids.find(name); found != ids.end()) return found->second;
  throw ProgramError("nothing is counted as " + std::string(name));
}
