/*
 * Collects ids from sent messages and checks the ids in requests against them. addFrom walks
 * through a message and sorts each id by the words in its path, and findUnknownId looks up the
 * fields of a request in these sets. A message must therefore be recorded before a client requests
 * something from it.
 */
#include "peer/server/OfferedIds.h"

#include "engine/core/Text.h"
#include "peer/server/PeerTables.h"

namespace {

// In lower case, because paths are converted before the search. The keys of ids_ point to these
// literals, which outlive the map.
constexpr std::string_view kIdKinds[] = {"shop", "task"};
constexpr int64_t kMaxDraws = 10'000;  // per request, since the server draws one after the other

bool isIdField(std::string_view field) {
  const std::string name = lower(field);
  return name.ends_with("id") || name.ends_with("ids");
}

}  // namespace

// Also calls itself for each field. The path then contains the names of the message and of all
// outer fields: "active_task_info/tasks/id".
void OfferedIds::addFrom(std::string_view path, const Value& content) {
  // Items keep the path of their list, so each number in "taskIds" counts as an id.
  for (const Value& item : content) addFrom(path, item);
  if (content.isRecord())
    for (const Field& field : content.fields())
      addFrom(std::string(path) + "/" + std::string(field.name), field.value);
  if (content.kind() != Value::Kind::Int || !isIdField(path)) return;
  const std::string lowerPath = lower(path);
  for (const std::string_view kind : kIdKinds)
    if (lowerPath.find(kind) != lowerPath.npos) ids_[kind].insert(content.toInt());
}

bool OfferedIds::isAllowed(std::string_view field, int64_t value) const {
  if (value <= 0) return true;  // 0 means none, -1 all
  const auto isOffered = [&](std::string_view kind) {
    const auto offeredIds = ids_.find(kind);
    return offeredIds != ids_.end() && offeredIds->second.contains(value);
  };
  if (field == "times") return value <= kMaxDraws;
  if (field == "shopId") return isOffered("shop") || !shopGoods(value).isNull();
  if (field == "taskId" || field == "taskIds") return isOffered("task");
  // Fields with other names are accepted with any value.
  return field != "propType" || !lobbyRow("item", "id", value).isNull();
}

std::string OfferedIds::findUnknownId(const Value& request) const {
  for (const Field& field : request.fields()) {
    // A single value becomes a list of one, so "taskId" and "taskIds" share the loop.
    const Value ids = field.value.isList() ? field.value : Value::list({field.value});
    for (const Value& id : ids)
      if (!isAllowed(field.name, id.toInt())) return std::string(field.name) + "=" + id.toText();
  }
  return "";
}
