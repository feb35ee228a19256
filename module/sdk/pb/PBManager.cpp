/*
 * Looks up each message by its id in a list of protocol modules, from the newest to the oldest.
 * The full type name found there is what the codec needs to encode or decode the record. Decoded
 * numbers are capped before anyone else sees them. handle() then offers a message to the managers
 * until one accepts it, and the send time of a request holds for that one message.
 */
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

// Ids count here too, so a large id alone makes decode() call capAmounts(), which then leaves that
// id as it is.
bool needsCapping(const Value& value) {
  if (value.kind() == Value::Kind::Int) return value != capped(value.toInt());
  return std::ranges::any_of(value, needsCapping) ||
         std::ranges::any_of(value.fields(), needsCapping, &Field::value);
}

// Limits all numbers that the program may add up later, so everything but ids.
void capAmounts(Value& value) {
  if (value.kind() == Value::Kind::Int) value = capped(value.toInt());
  for (size_t i = 0; value.isList() && i < value.size(); ++i) capAmounts(value.at(i));
  for (size_t i = 0; i < value.fields().size(); ++i)
    if (const auto name = value.fields()[i].name; !lower(name).ends_with("id"))
      capAmounts(value.at(name));
}

}  // namespace

const MessageTable& PBManager::addManager(std::string_view descriptorFile, BaseMsg& manager) {
  protobuf().loadTypes(descriptorFile);
  // A list doesn't move its elements, so the returned reference stays valid until removeManager(),
  // even if other modules are added or removed.
  const MessageTable& table = protocols_.emplace_front(MessageTable(descriptorFile), manager).table;
  // The new module is also compared with itself, which finds equal names. Two modules may share an
  // id if it stands for the same full name in both.
  for (const auto& [id, name] : table.nameById()) {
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

void PBManager::removeManager(const BaseMsg& manager) {
  const auto found =
      std::ranges::find(protocols_, &manager, [](auto& protocol) { return &protocol.manager; });
  if (found == protocols_.end()) return;
  // nameOf() looks here, so a late message of this module gets an empty name without an error in
  // the log.
  for (const auto& [id, name] : found->table.nameById()) closedGameMessageIds_.insert(id);
  protocols_.erase(found);
}

BaseMsg& PBManager::managerOf(std::string_view request) const {
  for (const Protocol& protocol : protocols_)
    if (protocol.manager.requestIds().contains(request)) return protocol.manager;
  throw ProgramError("no such request: " + std::string(request));
}

std::string PBManager::nameOf(int msgId) const {
  for (const Protocol& protocol : protocols_)
    if (protocol.table.has(msgId)) return protocol.table.fullName(msgId);
  if (!closedGameMessageIds_.contains(msgId))
    logError("no protocol module knows the message %d", msgId);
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
  Value record = protobuf().decode(name, body, Protobuf::ZeroFields::Omitted).value_or(Value());
  if (needsCapping(record)) capAmounts(record);
  VQLog::printNetMsg("ACK", msgId, record);
  return record;
}

void PBManager::handle(const Message& message) {
  for (Protocol& protocol : protocols_)
    if (protocol.manager.handle(message)) break;
  // Without this, the next message that isn't a reply would seem to answer the same request.
  requestSentAt_ = 0;
}

double PBManager::requestSentAt() const {
  constexpr double kAssumedReplySeconds = 1;
  return requestSentAt_ ? requestSentAt_ : steadySeconds() - kAssumedReplySeconds;
}
