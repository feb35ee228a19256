#include "module/sdk/pb/PBManager.h"

#include <algorithm>

#include "engine/codec/Protobuf.h"
#include "engine/core/Log.h"
#include "module/sdk/util/VQLog.h"

const PBManager::Channel& PBManager::create(int gameId, std::string_view descriptorFile,
                                            MsgController& controller) {
  protobuf().load(descriptorFile);
  return channels_.emplace_front(gameId, MessageTable(descriptorFile), controller);
}

bool PBManager::removePBMsg(int gameId) {
  const auto found = std::ranges::find(channels_, gameId, &Channel::gameId);
  if (found == channels_.end()) return false;
  channels_.erase(found);
  return true;
}

std::string PBManager::nameOf(int msgId) const {
  for (const Channel& channel : channels_)
    if (channel.table.has(msgId)) return channel.table.fullName(msgId);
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
  Value record = protobuf().decode(name, body).value_or(Value());
  VQLog::printNetMsg("ACK", msgId, record);
  return record;
}

void PBManager::handle(const Message& message) {
  for (Channel& channel : channels_)
    if (channel.controller.handle(message)) return;
}
