/*
 * Translates between message names with records and the bytes on the wire. The constructor loads
 * one table of ids and one set of types for each .ids file, and the methods search these tables in
 * the order of loading, so the first table that knows a name or id decides.
 */
#include "peer/server/Messages.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/net/MessageFraming.h"
#include "module/config/Paths.h"

Messages::Messages() {
  const std::string moduleFolder = paths().moduleFolder;
  for (const std::string& file : files().list(moduleFolder)) {
    if (!file.ends_with(".ids")) continue;
    const std::string typesFile = replaceExtension(file.substr(moduleFolder.size()), ".pb");
    types_.loadTypes(typesFile);
    tables_.emplace_back(typesFile);
  }
}

bool Messages::has(std::string_view name) const {
  // An id of 0 means that the table lacks the name.
  return std::ranges::any_of(tables_, [&](const auto& table) { return table.idOf(name) != 0; });
}

std::string Messages::pack(std::string_view name, const Value& record) const {
  for (const MessageTable& table : tables_)
    if (const int id = table.idOf(name)) {
      // If the record can't be encoded, later tables aren't tried.
      const auto body = types_.encode(table.fullName(id), record);
      return body ? packMessage(id, *body) : "";
    }
  logError("the test server can't send %.*s: it is in no .ids file", int(name.size()), name.data());
  return "";
}

// A known id with an unreadable body still returns the name, with an empty Value as the record.
// Only an unknown id returns an empty name.
Messages::Message Messages::unpack(int id, std::string_view body) const {
  for (const MessageTable& table : tables_)
    if (table.has(id))
      return {table.nameById().at(id), types_.decode(table.fullName(id), body).value_or(Value())};
  logError("the test server can't read a message: the id %d is in no .ids file", id);
  return {};
}
