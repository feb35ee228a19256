#include "engine/codec/MessageType.h"

#include <algorithm>
#include <bit>
#include <cstring>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"

namespace {
using Kind = MessageType::Kind;
using FieldInfo = MessageType::FieldInfo;

enum WireType : uint32_t { Varint = 0, EightBytes = 1, Sized = 2, FourBytes = 5 };

constexpr int kMaxDepth = 100;

WireType wireTypeOf(Kind kind) {
  switch (kind) {
    case Kind::Double:
    case Kind::Fixed64:
    case Kind::Sfixed64:
      return EightBytes;
    case Kind::Float:
    case Kind::Fixed32:
    case Kind::Sfixed32:
      return FourBytes;
    case Kind::Text:
    case Kind::Bytes:
    case Kind::Message:
      return Sized;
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

uint64_t toBits(Kind kind, const Value& value, int fallback) {
  const int64_t integer = value.toInt(fallback);
  switch (kind) {
    case Kind::Double:
      return std::bit_cast<uint64_t>(value.toDouble(fallback));
    case Kind::Float:
      return std::bit_cast<uint32_t>(float(value.toDouble(fallback)));
    case Kind::Bool:
      return value.toBool(fallback);
    case Kind::Sint32:
    case Kind::Sint64:
      return uint64_t(integer) << 1 ^ uint64_t(integer >> 63);
    default:
      return uint64_t(integer);
  }
}

// Whether a field of this kind can store the value without loss.
bool canStore(Kind kind, const Value& value) {
  const uint64_t bits = toBits(kind, value, 0);
  const Value decoded = fromBits(kind, bits);
  return bits == toBits(kind, value, 1) &&
         (decoded.kind() != Value::Kind::Int || decoded.toInt() == value.toInt());
}

void putVarint(std::string& bytes, uint64_t value) {
  for (; value >= 0x80; value >>= 7) bytes += char(value | 0x80);
  bytes += char(value);
}

void putSized(std::string& bytes, std::string_view content) {
  putVarint(bytes, content.size());
  bytes += content;
}

const Value& zeroOf(Kind kind) {
  static const Value falseValue(false), realZero(0.), intZero(0);
  return kind == Kind::Bool                            ? falseValue
         : kind == Kind::Double || kind == Kind::Float ? realZero
                                                       : intZero;
}

// Appends one value without its tag.
void put(std::string& bytes, const FieldInfo& info, const Value& value) {
  const WireType wireType = wireTypeOf(info.kind);
  if (info.message) {
    std::string content;
    info.message->encode(value, content);
    putSized(bytes, content);
  } else if (wireType == Sized && !value.isList() && !value.isRecord()) {
    putSized(bytes, value.toText());
  } else if (wireType != Sized && canStore(info.kind, value)) {
    const uint64_t bits = toBits(info.kind, value, 0);
    if (wireType == Varint)
      putVarint(bytes, bits);
    else
      bytes.append(reinterpret_cast<const char*>(&bits), wireType == EightBytes ? 8 : 4);
  } else {
    throw ProgramError("the value doesn't fit the field " + std::string(info.name));
  }
}

// False if there are control characters. Then the server probably sends a message instead of a
// text. decode() accepts both and logs a warning.
bool isText(std::string_view bytes) {
  return std::ranges::none_of(
      bytes, [](char c) { return uint8_t(c) < ' ' && c != '\n' && c != '\r' && c != '\t'; });
}

// A field as it was received: its number, wire type, and its bits or its content.
struct RawField {
  uint32_t number = 0, wireType = 0;
  uint64_t bits = 0;
  std::string_view content;
};

// Reads the fields of a message one after the other.
class Reader {
 public:
  explicit Reader(std::string_view bytes) : next_(bytes.data()), end_(next_ + bytes.size()) {}

  bool isAtEnd() const { return next_ == end_; }
  bool readField(RawField& raw) {
    uint64_t tag;
    if (!readVarint(tag)) return false;
    raw.number = uint32_t(tag >> 3);
    raw.wireType = tag & 7;
    return raw.number > 0 && readContent(raw);
  }
  bool readContent(RawField& raw) {
    switch (raw.wireType) {
      case Varint:
        return readVarint(raw.bits);
      case EightBytes:
        return readFixed(raw.bits, 8);
      case FourBytes:
        return readFixed(raw.bits, 4);
      case Sized:
        return readSized(raw.content);
      default:
        return false;
    }
  }

 private:
  bool readVarint(uint64_t& value) {
    value = 0;
    for (int shift = 0; shift < 64 && next_ < end_; shift += 7) {
      const auto byte = uint8_t(*next_++);
      value |= uint64_t(byte & 0x7F) << shift;
      if (byte < 0x80) return true;
    }
    return false;
  }
  bool readFixed(uint64_t& value, size_t size) {
    value = 0;
    if (size_t(end_ - next_) < size) return false;
    std::memcpy(&value, next_, size);
    next_ += size;
    return true;
  }
  bool readSized(std::string_view& bytes) {
    uint64_t size;
    if (!readVarint(size) || size > size_t(end_ - next_)) return false;
    bytes = {next_, size_t(size)};
    next_ += size;
    return true;
  }

  const char *next_, *end_;
};

// Reads the numbers of a packed field. They have no tags.
bool unpack(const FieldInfo& info, std::string_view bytes, Value& list) {
  RawField raw{.wireType = wireTypeOf(info.kind)};
  for (Reader reader(bytes); !reader.isAtEnd(); list.push(fromBits(info.kind, raw.bits)))
    if (!reader.readContent(raw)) return false;
  return true;
}
}  // namespace

void MessageType::setFields(std::vector<FieldInfo> fields) {
  fields_ = std::move(fields);
  std::ranges::sort(fields_, {}, &FieldInfo::number);
}

const FieldInfo* MessageType::find(std::string_view name) const {
  const auto found = std::ranges::find(fields_, name, &FieldInfo::name);
  return found == fields_.end() ? nullptr : &*found;
}

const FieldInfo* MessageType::find(uint32_t number) const {
  // Most types count their fields from 1 without a gap.
  if (number - 1 < fields_.size() && fields_[number - 1].number == number)
    return &fields_[number - 1];
  const auto found = std::ranges::lower_bound(fields_, number, {}, &FieldInfo::number);
  return found == fields_.end() || found->number != number ? nullptr : &*found;
}

// Logs a field that the type doesn't have, or has with another type. Newer servers may send new
// fields. If a server has other field numbers, most of its fields are logged.
void MessageType::logSkipped(uint32_t number, const FieldInfo* info) const {
  constexpr size_t kMaxWarnings = 50;  // warnings for each type, whatever arrives
  if (loggedFields_.size() == kMaxWarnings || !loggedFields_.insert(number).second) return;
  if (info)
    logWarn("%s: received field %u with a type that doesn't fit %s", name_.c_str(), number,
            std::string(info->name).c_str());
  else
    logWarn("%s: received the unknown field %u", name_.c_str(), number);
}

void MessageType::encode(const Value& record, std::string& bytes) const {
  if (!record.isRecord()) throw ProgramError("expected a record for " + name_);
  for (const auto& [name, value] : record.fields()) {
    const FieldInfo* info = find(name);
    if (!info) logError("%s has no field %s", name_.c_str(), std::string(name).c_str());
    if (!info || value.isNull()) continue;
    if (info->repeated && !value.isList())
      throw ProgramError("expected a list for the field " + std::string(name));

    const auto putField = [&](const Value& item) {
      putVarint(bytes, info->number << 3 | wireTypeOf(info->kind));
      put(bytes, *info, item);
    };
    if (info->packed) {
      std::string items;
      for (const Value& item : value) put(items, *info, item);
      putVarint(bytes, info->number << 3 | Sized);
      putSized(bytes, items);
    } else if (info->repeated) {
      std::ranges::for_each(value, putField);
    } else {
      putField(value);
    }
  }
}

Value MessageType::decode(std::string_view bytes, Zeros zeros, int depth) const {
  if (depth > kMaxDepth) return {};
  std::vector<Field> fields;
  for (Reader reader(bytes); !reader.isAtEnd();) {
    RawField raw;
    if (!reader.readField(raw)) return {};
    const FieldInfo* info = find(raw.number);
    const bool isPacked =
        info && info->repeated && raw.wireType == Sized && wireTypeOf(info->kind) != Sized;
    if (!info || (!isPacked && raw.wireType != wireTypeOf(info->kind))) {
      logSkipped(raw.number, info);
      continue;
    }
    if (info->kind == Kind::Text && !isText(raw.content)) logSkipped(raw.number, info);

    auto field = std::ranges::find(fields, info->name, &Field::name);
    if (field == fields.end())
      field = fields.insert(field, {info->name, info->repeated ? Value::list() : Value()});
    if (isPacked) {
      if (unpack(*info, raw.content, field->value)) continue;
      logSkipped(raw.number, info);
      return {};
    }
    Value value = info->message           ? info->message->decode(raw.content, zeros, depth + 1)
                  : raw.wireType == Sized ? Value(raw.content)
                                          : fromBits(info->kind, raw.bits);
    if (value.isNull()) {
      logSkipped(raw.number, info);
      return {};
    }
    if (info->repeated)
      field->value.push(std::move(value));
    else
      field->value = std::move(value);
  }
  if (zeros == Zeros::Omitted)
    for (const FieldInfo& info : fields_)
      if (!info.hasPresence && std::ranges::find(fields, info.name, &Field::name) == fields.end())
        fields.push_back({info.name, zeroOf(info.kind)});
  return Value::record(std::move(fields), this);
}
