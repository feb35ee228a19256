#include "engine/codec/MessageType.h"

#include <algorithm>
#include <bit>
#include <cstring>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"

namespace {
using Kind = MessageType::Kind;
using FieldInfo = MessageType::FieldInfo;

enum Wire : uint32_t { Varint = 0, Eight = 1, Counted = 2, Four = 5 };

constexpr int kDeepest = 100;

Wire wireOf(Kind kind) {
  switch (kind) {
    case Kind::Double:
    case Kind::Fixed64:
    case Kind::Sfixed64:
      return Eight;
    case Kind::Float:
    case Kind::Fixed32:
    case Kind::Sfixed32:
      return Four;
    case Kind::Text:
    case Kind::Bytes:
    case Kind::Message:
      return Counted;
    default:
      return Varint;
  }
}

// Converts the raw bits of a field to a value of its kind, and back.
Value fromBits(Kind kind, uint64_t bits) {
  switch (kind) {
    case Kind::Double:
      return std::bit_cast<double>(bits);
    case Kind::Float:
      return std::bit_cast<float>(uint32_t(bits));
    case Kind::Bool:
      return bits != 0;
    case Kind::Int32:
    case Kind::Enum:
    case Kind::Sfixed32:
      return int32_t(bits);
    case Kind::Uint32:
    case Kind::Fixed32:
      return uint32_t(bits);
    case Kind::Sint32:
    case Kind::Sint64:
      return int64_t(bits >> 1 ^ -(bits & 1));
    default:
      return bits;
  }
}

uint64_t toBits(Kind kind, const Value& value, int otherwise) {
  const int64_t whole = value.toInt(otherwise);
  switch (kind) {
    case Kind::Double:
      return std::bit_cast<uint64_t>(value.toDouble(otherwise));
    case Kind::Float:
      return std::bit_cast<uint32_t>(float(value.toDouble(otherwise)));
    case Kind::Bool:
      return value.toBool(otherwise);
    case Kind::Sint32:
    case Kind::Sint64:
      return uint64_t(whole) << 1 ^ uint64_t(whole >> 63);
    default:
      return uint64_t(whole);
  }
}

// Whether a field of this kind can store the value without loss.
bool fits(Kind kind, const Value& value) {
  const uint64_t bits = toBits(kind, value, 0);
  const Value back = fromBits(kind, bits);
  return bits == toBits(kind, value, 1) &&
         (back.kind() != Value::Kind::Int || back.toInt() == value.toInt());
}

void putVarint(std::string& bytes, uint64_t value) {
  for (; value >= 0x80; value >>= 7) bytes += char(value | 0x80);
  bytes += char(value);
}

void putCounted(std::string& bytes, std::string_view content) {
  putVarint(bytes, content.size());
  bytes += content;
}

const Value& zeroOf(Kind kind) {
  static const Value no(false), real(0.), whole(0);
  return kind == Kind::Bool ? no : kind == Kind::Double || kind == Kind::Float ? real : whole;
}

// Appends one value without its tag.
void put(std::string& bytes, const FieldInfo& part, const Value& value) {
  const Wire wire = wireOf(part.kind);
  if (part.message) {
    std::string content;
    part.message->encode(value, content);
    putCounted(bytes, content);
  } else if (wire == Counted && !value.isList() && !value.isRecord()) {
    putCounted(bytes, value.toText());
  } else if (wire != Counted && fits(part.kind, value)) {
    const uint64_t bits = toBits(part.kind, value, 0);
    if (wire == Varint)
      putVarint(bytes, bits);
    else
      bytes.append(reinterpret_cast<const char*>(&bits), wire == Eight ? 8 : 4);
  } else {
    throw ProgramError("the value doesn't fit the field " + std::string(part.name));
  }
}

// False if there are control characters. Then the server probably sends a message instead of a
// text. decode() accepts both and logs a warning.
bool isText(std::string_view bytes) {
  return std::ranges::none_of(
      bytes, [](char c) { return uint8_t(c) < ' ' && c != '\n' && c != '\r' && c != '\t'; });
}

// A field as it was received: its number, wire type, and its bits or its content.
struct Item {
  uint32_t number = 0, wire = 0;
  uint64_t bits = 0;
  std::string_view content;
};

// Reads the fields of a message one after the other.
class Reader {
 public:
  explicit Reader(std::string_view bytes) : at_(bytes.data()), end_(at_ + bytes.size()) {}

  bool atEnd() const { return at_ == end_; }
  bool tagged(Item& item) {
    uint64_t tag;
    if (!varint(tag)) return false;
    item.number = uint32_t(tag >> 3);
    item.wire = tag & 7;
    return item.number > 0 && plain(item);
  }
  bool plain(Item& item) {
    switch (item.wire) {
      case Varint:
        return varint(item.bits);
      case Eight:
        return fixed(item.bits, 8);
      case Four:
        return fixed(item.bits, 4);
      case Counted:
        return counted(item.content);
      default:
        return false;
    }
  }

 private:
  bool varint(uint64_t& value) {
    value = 0;
    for (int shift = 0; shift < 64 && at_ < end_; shift += 7) {
      const auto byte = uint8_t(*at_++);
      value |= uint64_t(byte & 0x7F) << shift;
      if (byte < 0x80) return true;
    }
    return false;
  }
  bool fixed(uint64_t& value, size_t size) {
    value = 0;
    if (size_t(end_ - at_) < size) return false;
    std::memcpy(&value, at_, size);
    at_ += size;
    return true;
  }
  bool counted(std::string_view& bytes) {
    uint64_t size;
    if (!varint(size) || size > size_t(end_ - at_)) return false;
    bytes = {at_, size_t(size)};
    at_ += size;
    return true;
  }

  const char *at_, *end_;
};

// Reads the numbers of a packed field. They have no tags.
bool unpack(const FieldInfo& part, std::string_view bytes, Value& list) {
  Item item{.wire = wireOf(part.kind)};
  for (Reader in(bytes); !in.atEnd(); list.push(fromBits(part.kind, item.bits)))
    if (!in.plain(item)) return false;
  return true;
}
}  // namespace

void MessageType::setFields(std::vector<FieldInfo> parts) {
  parts_ = std::move(parts);
  std::ranges::sort(parts_, {}, &FieldInfo::number);
}

const FieldInfo* MessageType::find(std::string_view name) const {
  const auto found = std::ranges::find(parts_, name, &FieldInfo::name);
  return found == parts_.end() ? nullptr : &*found;
}

const FieldInfo* MessageType::find(uint32_t number) const {
  // Most types count their fields from 1 without a gap.
  if (number - 1 < parts_.size() && parts_[number - 1].number == number) return &parts_[number - 1];
  const auto found = std::ranges::lower_bound(parts_, number, {}, &FieldInfo::number);
  return found == parts_.end() || found->number != number ? nullptr : &*found;
}

// Logs a field that the type doesn't have, or has with another type. Newer servers may send new
// fields. If a server has other field numbers, most of its fields are logged.
void MessageType::logSkipped(uint32_t number, const FieldInfo* part) const {
  constexpr size_t kMost = 50;  // warnings for each type, whatever arrives
  if (leftOut_.size() == kMost || !leftOut_.insert(number).second) return;
  if (part)
    logWarn("%s: received field %u with a type that doesn't fit %s", name_.c_str(), number,
            std::string(part->name).c_str());
  else
    logWarn("%s: received the unknown field %u", name_.c_str(), number);
}

void MessageType::encode(const Value& record, std::string& bytes) const {
  if (!record.isRecord()) throw ProgramError("expected a record for " + name_);
  for (const auto& [name, value] : record.fields()) {
    const FieldInfo* part = find(name);
    if (!part) logError("%s has no field %s", name_.c_str(), std::string(name).c_str());
    if (!part || value.isNull()) continue;
    if (part->repeated && !value.isList())
      throw ProgramError("expected a list for the field " + std::string(name));

    const auto tagged = [&](const Value& item) {
      putVarint(bytes, part->number << 3 | wireOf(part->kind));
      put(bytes, *part, item);
    };
    if (part->packed) {
      std::string items;
      for (const Value& item : value) put(items, *part, item);
      putVarint(bytes, part->number << 3 | Counted);
      putCounted(bytes, items);
    } else if (part->repeated) {
      std::ranges::for_each(value, tagged);
    } else {
      tagged(value);
    }
  }
}

Value MessageType::decode(std::string_view bytes, Zeros zeros, int depth) const {
  if (depth > kDeepest) return {};
  std::vector<Field> fields;
  for (Reader in(bytes); !in.atEnd();) {
    Item item;
    if (!in.tagged(item)) return {};
    const FieldInfo* part = find(item.number);
    const bool packed =
        part && part->repeated && item.wire == Counted && wireOf(part->kind) != Counted;
    if (!part || (!packed && item.wire != wireOf(part->kind))) {
      logSkipped(item.number, part);
      continue;
    }
    if (part->kind == Kind::Text && !isText(item.content)) logSkipped(item.number, part);

    auto field = std::ranges::find(fields, part->name, &Field::name);
    if (field == fields.end())
      field = fields.insert(field, {part->name, part->repeated ? Value::list() : Value()});
    if (packed) {
      if (unpack(*part, item.content, field->value)) continue;
      logSkipped(item.number, part);
      return {};
    }
    Value value = part->message          ? part->message->decode(item.content, zeros, depth + 1)
                  : item.wire == Counted ? Value(item.content)
                                         : fromBits(part->kind, item.bits);
    if (value.isNull()) {
      logSkipped(item.number, part);
      return {};
    }
    if (part->repeated)
      field->value.push(std::move(value));
    else
      field->value = std::move(value);
  }
  if (zeros == Zeros::Omitted)
    for (const FieldInfo& part : parts_)
      if (!part.hasPresence && std::ranges::find(fields, part.name, &Field::name) == fields.end())
        fields.push_back({part.name, zeroOf(part.kind)});
  return Value::record(std::move(fields), this);
}
