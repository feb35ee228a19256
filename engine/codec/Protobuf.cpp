#include "engine/codec/Protobuf.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>

#include <ranges>
#include <set>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/file/Files.h"

namespace pb = google::protobuf;

namespace {
using Types = std::map<const pb::Descriptor*, std::shared_ptr<MessageType>>;

void addType(Types& types, const pb::Descriptor* descriptor) {
  types[descriptor] = std::make_shared<MessageType>(descriptor->full_name());
  for (int i = 0; i < descriptor->nested_type_count(); ++i)
    addType(types, descriptor->nested_type(i));
}

// Whether a missing field is different from 0 (protobuf: presence). This isn't needed for texts,
// which are then "". In proto2 every field is optional, which says nothing. So a proto2 field has
// presence only if a proto3 set that was loaded before marks the field of that name as optional.
bool fieldHasPresence(const pb::FieldDescriptor& field) {
  static std::set<std::string> optionalFields;  // "ZONE_INFO.minVip"
  using Type = pb::FieldDescriptor;
  if (field.is_repeated() || field.message_type()) return true;
  if (field.type() == Type::TYPE_STRING || field.type() == Type::TYPE_BYTES) return true;
  const std::string name = field.containing_type()->name() + "." + field.name();
  if (field.file()->syntax() != pb::FileDescriptor::SYNTAX_PROTO3)
    return optionalFields.contains(name);
  if (field.has_presence()) optionalFields.insert(name);
  return field.has_presence();
}

MessageType::FieldInfo fieldInfoOf(const Types& types, const pb::FieldDescriptor& field) {
  return {.number = uint32_t(field.number()),
          .kind = MessageType::Kind(field.type()),
          .isRepeated = field.is_repeated(),
          .isPacked = field.is_packed(),
          .hasPresence = fieldHasPresence(field),
          .messageType = field.message_type() ? types.at(field.message_type()).get() : nullptr,
          .name = internedFieldName(field.name())};
}

// Returns the file of the installed package. Updates are in search paths before it.
std::string installedPath(std::string_view file) {
  for (const std::string& folder : std::views::reverse(files().searchPaths()))
    if (const std::string path = folder + std::string(file); files().exists(path)) return path;
  return "";
}
}  // namespace

Protobuf& protobuf() {
  static Protobuf instance;
  return instance;
}

bool Protobuf::loadTypes(std::string_view file) {
  const auto bytes = files().read(file);
  std::string& loadedBytes = loadedBytesByFile_[std::string(file)];
  if (bytes && *bytes == loadedBytes) return true;
  if (const std::string path = installedPath(file); !path.empty() && path != files().find(file))
    addTypes(files().read(path).value_or(""));  // it contains the marks for hasPresence
  if (!bytes || !addTypes(*bytes)) {
    logError("%s: missing, or not a descriptor set", std::string(file).c_str());
    return false;
  }
  loadedBytes = *bytes;
  return true;
}

bool Protobuf::addTypes(const std::string& descriptorBytes) {
  pb::FileDescriptorSet descriptorSet;
  if (!descriptorSet.ParseFromString(descriptorBytes)) return false;
  pb::DescriptorPool pool;
  Types newTypes;
  for (const pb::FileDescriptorProto& fileProto : descriptorSet.file()) {
    const pb::FileDescriptor* file = pool.BuildFile(fileProto);
    if (!file) return false;
    for (int i = 0; i < file->message_type_count(); ++i) addType(newTypes, file->message_type(i));
  }
  for (const auto& [descriptor, type] : newTypes) {
    std::vector<MessageType::FieldInfo> fields;
    for (int i = 0; i < descriptor->field_count(); ++i)
      fields.push_back(fieldInfoOf(newTypes, *descriptor->field(i)));
    type->setFields(std::move(fields));
    // The set also contains the types that it imports. They don't replace known types, which an
    // update may have changed.
    const bool isDefinedHere =
        descriptor->file()->name() == descriptorSet.file(descriptorSet.file_size() - 1).name();
    if (isDefinedHere || !typeByName_.contains(type->name()))
      typeByName_[type->name()] = type.get();
    ownedTypes_.push_back(type);
  }
  return true;
}

const MessageType* Protobuf::find(std::string_view typeName) const {
  const auto found = typeByName_.find(typeName);
  if (found != typeByName_.end()) return found->second;
  logError("unknown message type: %s", std::string(typeName).c_str());
  return nullptr;
}

std::optional<std::string> Protobuf::encode(std::string_view typeName, const Value& record) const {
  const MessageType* messageType = find(typeName);
  std::string bytes;
  if (!messageType || !runAndReportErrors([&] { messageType->encode(record, bytes); })) return {};
  return bytes;
}

std::optional<Value> Protobuf::decode(std::string_view typeName, std::string_view bytes,
                                      ZeroFields zeroFieldMode) const {
  const MessageType* messageType = find(typeName);
  if (!messageType) return {};
  Value record = messageType->decode(bytes, zeroFieldMode);
  if (!record.isNull()) return record;
  logError("%zu bytes aren't a valid %s", bytes.size(), messageType->name().c_str());
  return {};
}
