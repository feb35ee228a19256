#include "module/sdk/pb/PBManager.h"

#include <algorithm>

#include "engine/codec/Protobuf.h"
#include "engine/core/Clock.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "module/public/script/utils/Capped.h"
#include "module/sdk/pb/BaseMsg.h"
#include "module/sdk/util/VQLog.h"

namespace {

bool needsCapping(const Value& value) {
  if (value.kind() == Value::Kind::Int) return value != capped(value.toInt());
  return std::ranges::any_of(value, needsCapping) ||
         std::ranges::any_of(value.fields(), needsCapping, &Field::value);
}

// Limits all numbers that the program may add up later, so everything but ids.
void capCounts(Value& value) {
  if (value.kind() == Value::Kind::Int) value = capped(value.toInt());
  for (size_t i = 0; value.isList() && i < value.size(); ++i) capCounts(value.at(i));
  for (size_t i = 0; i < value.fields().size(); ++i)
    if (const auto name = value.fields()[i].name; !lower(name).ends_with("id"))
      capCounts(value.at(name));
}

}  // namespace

const MessageTable& PBManager::join(std::string_view descriptorFile, BaseMsg& manager) {
  protobuf().load(descriptorFile);
  const MessageTable& table = protocols_.emplace_front(MessageTable(descriptorFile), manager).table;
  for (const auto& [id, name] : table.names()) {
    for (const Protocol& other : protocols_)
      if (other.table.has(id) && other.table.fullName(id) != table.fullName(id))
        logError("the message id %d is used twice in the .ids files: for %s and for %s", id,
                 other.table.fullName(id).c_str(), name.c_str());
    if (!protobuf().knows(table.fullName(id)))
      logError("%s has no message type %s, but the .ids file gives it the id %d",
               std::string(descriptorFile).c_str(), name.c_str(), id);
  }
  return table;
}

void PBManager::leave(const BaseMsg& manager) {
  const auto found =
      std::ranges::find(protocols_, &manager, [](auto& protocol) { return &protocol.manager; });
  if (found == protocols_.end()) return;
  for (const auto& [id, name] : found->table.names()) closedIds_.insert(id);
  protocols_.erase(found);
}

BaseMsg& PBManager::managerOf(std::string_view request) const {
  for (const Protocol& protocol : protocols_)
    if (protocol.manager.requests().contains(request)) return protocol.manager;
  throw ProgramError("no such request: " + std::string(request));
}

std::string PBManager::nameOf(int msgId) const {
  for (const Protocol& protocol : protocols_)
    if (protocol.table.has(msgId)) return protocol.table.fullName(msgId);
  if (!closedIds_.contains(msgId)) logError("no protocol module knows the message %d", msgId);
  return "";
}

std::optional<std::string> PBManager::encode(int msgId, const Value& record) {
  const std::string name = nameOf(msgId);
  if (name.empty()) return {};
  VQLog::printNetMsg("REQ", msgId, record);
  return protobuf().encode(name, record);
}

Value PBManager::decode(int msgId, std::string_view body) {
  const std::string name = nameOf(msgId);
  if (name.empty()) return {};
  // Some servers omit numbers that are 0. So a missing number is decoded as 0.
  Value record = protobuf().decode(name, body, Protobuf::Zeros::Omitted).value_or(Value());
  if (needsCapping(record)) capCounts(record);
  VQLog::printNetMsg("ACK", msgId, record);
  return record;
}

void PBManager::handle(const Message& message) {
  for (Protocol& protocol : protocols_)
    if (protocol.manager.handle(message)) break;
  requestTime_ = 0;
}

double PBManager::requestTime() const {
  constexpr double kAssumedSeconds = 1;
  return requestTime_ ? requestTime_ : steadySeconds() - kAssumedSeconds;
}
