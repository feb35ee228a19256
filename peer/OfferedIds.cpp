#include "peer/OfferedIds.h"

#include "engine/core/Text.h"
#include "peer/PeerTables.h"
#include "peer/Trades.h"

namespace {

constexpr std::string_view kKinds[] = {"shop", "task"};
constexpr int64_t kMaxTimes = 10'000;  // per request, since the server draws one after the other

bool isId(std::string_view field) {
  const std::string name = lower(field);
  return name.ends_with("id") || name.ends_with("ids");
}

}  // namespace

// The name contains the names of the message and of all outer fields: "active_task_info/tasks/id".
void OfferedIds::addFrom(std::string_view name, const Value& content) {
  for (const Value& item : content) addFrom(name, item);
  if (content.isRecord())
    for (const Field& field : content.fields())
      addFrom(std::string(name) + "/" + std::string(field.name), field.value);
  if (content.kind() != Value::Kind::Int || !isId(name)) return;
  const std::string path = lower(name);
  for (const std::string_view kind : kKinds)
    if (path.find(kind) != path.npos) ids_[kind].insert(content.toInt());
}

bool OfferedIds::isKnown(std::string_view field, int64_t id) const {
  if (id <= 0) return true;  // 0 means none, -1 all
  const auto isOffered = [&](std::string_view kind) {
    const auto offered = ids_.find(kind);
    return offered != ids_.end() && offered->second.contains(id);
  };
  if (field == "times") return id <= kMaxTimes;
  if (field == "shopId") return isOffered("shop") || !shopGoods(id).isNull();
  if (field == "taskId" || field == "taskIds") return isOffered("task");
  return field != "propType" || !lobbyRow("item", "id", id).isNull();
}

std::string OfferedIds::findUnknown(const Value& request) const {
  for (const Field& field : request.fields()) {
    const Value ids = field.value.isList() ? field.value : Value::list({field.value});
    for (const Value& id : ids)
      if (!isKnown(field.name, id.toInt())) return std::string(field.name) + "=" + id.toText();
  }
  return "";
}
