/*
 * Reads the lines of a message table into two maps, one for each direction, so that a message can
 * be looked up by its number or by its name.
 */
#include "engine/codec/MessageTable.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"

MessageTable::MessageTable(std::string_view descriptorFile) {
  const std::string path = replaceExtension(descriptorFile, ".ids");
  const auto text = files().read(path);
  if (!text) logError("%s: the message table is missing", path.c_str());
  int lineNumber = 0;
  for (const auto& line : split(text.value_or(""), "\n")) {
    ++lineNumber;
    const auto words = split(trim(line), " ");
    if (words[0].empty() || words[0][0] == '#') continue;
    const int id = int(toNumber(words[0]));
    // A known id is refused before the name is tried, so a repeated id changes neither map.
    if (words[0] == "package" && words.size() == 2)
      packagePrefix_ = words[1] + ".";
    else if (id > 0 && words.size() == 2 && nameById_.emplace(id, words[1]).second &&
             idByName_.emplace(words[1], id).second)
      continue;
    else
      logError("%s:%d: expected \"id NAME\", with a new id and a new name", path.c_str(),
               lineNumber);
  }
}

// The prefix is added on request, so the package line may stand anywhere in the file.
std::string MessageTable::fullName(int id) const {
  const auto found = nameById_.find(id);
  return found == nameById_.end() ? "" : packagePrefix_ + found->second;
}

// 0 can't be confused with a message, since the constructor accepts only ids above 0.
int MessageTable::idOf(std::string_view name) const {
  const auto found = idByName_.find(name);
  return found == idByName_.end() ? 0 : found->second;
}
