/*
 * Converts records to the bytes of a protobuf message and back, guided by the list of fields that
 * setFields() stores. encode() walks through the record, looks up each field by name and writes a
 * tag and a value. decode() lets Reader cut the bytes into raw fields, looks them up by number and
 * converts their bits or content, calling itself for nested messages. Null stands for an invalid
 * message and passes from the innermost level to the outermost. The set of logged field numbers is
 * shared by all calls on a type and changes even in const methods.
 */
#include "engine/codec/MessageType.h"

#include <algorithm>
#include <bit>
#include <cstring>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"

namespace {
using Kind = MessageType::Kind;
using FieldInfo = MessageType::FieldInfo;

// The numbers are those of the wire format. Types 3 and 4, which enclose groups, aren't read, so a
// message that contains them is invalid.
enum WireType : uint32_t { Varint = 0, EightBytes = 1, LengthPrefixed = 2, FourBytes = 5 };

// Bounds the recursion of decode(). A message nested deeper makes the whole outer message null.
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
      return LengthPrefixed;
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
      // A negative int32 arrives as a varint of 64 bits with the sign extended. The lower 32 bits
      // are the number again.
      return int32_t(bits);
    case Kind::Uint32:
    case Kind::Fixed32:
      return uint32_t(bits);
    case Kind::Sint32:
    case Kind::Sint64:
      // Undoes the zigzag coding, which keeps small negative numbers short: 3 becomes 1 ^ -1 = -2.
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
      // Zigzag coding: 0, -1, 1, -2 become 0, 1, 2, 3. The shift by 63 gives all ones for a
      // negative number and 0 otherwise.
      return uint64_t(integer) << 1 ^ uint64_t(integer >> 63);
    default:
      return uint64_t(integer);
  }
}

// Whether a field of this kind can store the value without loss. Different fallbacks give the same
// bits only if the value can be converted.
bool canStore(Kind kind, const Value& value) {
  const uint64_t bits = toBits(kind, value, 0);
  // Decoding again shows whether an integer was cut. For Int32, 4294967301 comes back as 5 and is
  // refused. Floating-point numbers skip this comparison, so rounding to a Float is accepted.
  const Value decoded = fromBits(kind, bits);
  return bits == toBits(kind, value, 1) &&
         (decoded.kind() != Value::Kind::Int || decoded.toInt() == value.toInt());
}

// Writes 7 bits for each byte, the lowest first. The top bit says that more bytes follow: 300
// becomes AC 02.
void putVarint(std::string& bytes, uint64_t value) {
  for (; value >= 0x80; value >>= 7) bytes += char(value | 0x80);
  bytes += char(value);
}

void putLengthPrefixed(std::string& bytes, std::string_view content) {
  putVarint(bytes, content.size());
  bytes += content;
}

// The zero has the type of its field, so a missing bool is decoded as false and not as 0. Texts,
// messages and lists don't need one, because fieldHasPresence() in Protobuf.cpp says true for
// them.
const Value& zeroOf(Kind kind) {
  static const Value falseValue(false), doubleZero(0.), intZero(0);
  return kind == Kind::Bool                            ? falseValue
         : kind == Kind::Double || kind == Kind::Float ? doubleZero
                                                       : intZero;
}

// Appends one value without its tag.
void putValue(std::string& bytes, const FieldInfo& info, const Value& value) {
  const WireType wireType = wireTypeOf(info.kind);
  if (info.messageType) {
    // The length precedes the content, so the nested message is encoded into a string of its own
    // first.
    std::string content;
    info.messageType->encode(value, content);
    putLengthPrefixed(bytes, content);
  } else if (wireType == LengthPrefixed && !value.isList() && !value.isRecord()) {
    putLengthPrefixed(bytes, value.toText());
  } else if (wireType != LengthPrefixed && canStore(info.kind, value)) {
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
  // Without the cast, the bytes of non-ASCII characters could be negative and would count as
  // control characters.
  return std::ranges::none_of(
      bytes, [](char c) { return uint8_t(c) < ' ' && c != '\n' && c != '\r' && c != '\t'; });
}

// A field as it was received: its number, wire type, and its bits or its content.
struct RawField {
  // Varints and fixed sizes fill bits, the length-prefixed type fills content. The content points
  // into the received bytes and isn't a copy.
  uint32_t number = 0, wireType = 0;
  uint64_t bits = 0;
  std::string_view content;
};

// Reads the fields of a message one after the other.
class Reader {
 public:
  explicit Reader(std::string_view bytes) : next_(bytes.data()), end_(next_ + bytes.size()) {}

  bool isAtEnd() const { return next_ == end_; }
  bool readField(RawField& rawField) {
    uint64_t tag;
    if (!readVarint(tag)) return false;
    // The lower 3 bits of a tag are the wire type, the rest is the number: 26 is field 3,
    // length-prefixed. Number 0 is invalid.
    rawField.number = uint32_t(tag >> 3);
    rawField.wireType = tag & 7;
    return rawField.number > 0 && readBitsOrContent(rawField);
  }
  bool readBitsOrContent(RawField& rawField) {
    switch (rawField.wireType) {
      case Varint:
        return readVarint(rawField.bits);
      case EightBytes:
        return readFixed(rawField.bits, 8);
      case FourBytes:
        return readFixed(rawField.bits, 4);
      case LengthPrefixed:
        return readLengthPrefixed(rawField.content);
      default:
        return false;
    }
  }

 private:
  bool readVarint(uint64_t& value) {
    value = 0;
    // Takes at most 10 bytes, which is enough for 64 bits. A varint that is longer or cut off is
    // an error.
    for (int shift = 0; shift < 64 && next_ < end_; shift += 7) {
      const auto byte = uint8_t(*next_++);
      value |= uint64_t(byte & 0x7F) << shift;
      if (byte < 0x80) return true;
    }
    return false;
  }
  bool readFixed(uint64_t& value, size_t size) {
    // A field of 4 bytes fills only half of the value, so the other half must be 0.
    value = 0;
    if (size_t(end_ - next_) < size) return false;
    std::memcpy(&value, next_, size);
    next_ += size;
    return true;
  }
  bool readLengthPrefixed(std::string_view& bytes) {
    uint64_t size;
    // The size is compared with what is left instead of being added to next_, since a huge size
    // would lead past the end.
    if (!readVarint(size) || size > size_t(end_ - next_)) return false;
    bytes = {next_, size_t(size)};
    next_ += size;
    return true;
  }

  const char *next_, *end_;
};

// Reads the numbers of a packed field. They have no tags.
bool readPackedNumbers(const FieldInfo& info, std::string_view bytes, Value& list) {
  // The wire type comes from the field's kind because packed numbers have no tags. Each number is
  // pushed only after it was read successfully.
  RawField rawField{.wireType = wireTypeOf(info.kind)};
  for (Reader reader(bytes); !reader.isAtEnd(); list.push(fromBits(info.kind, rawField.bits)))
    if (!reader.readBitsOrContent(rawField)) return false;
  return true;
}
}  // namespace

// The search by number needs the fields sorted. Pointers from findField() lead into this list and
// become invalid here.
void MessageType::setFields(std::vector<FieldInfo> fields) {
  fields_ = std::move(fields);
  std::ranges::sort(fields_, {}, &FieldInfo::number);
}

const FieldInfo* MessageType::findField(std::string_view name) const {
  const auto found = std::ranges::find(fields_, name, &FieldInfo::name);
  return found == fields_.end() ? nullptr : &*found;
}

// With the fields 1, 2 and 5, number 2 is found directly at index 1, while 5 needs the binary
// search. The search also ends at 5 for number 3, hence the comparison after it. Number 0 wraps
// around to a huge index and fails the first test.
const FieldInfo* MessageType::findField(uint32_t number) const {
  // Most types count their fields from 1 without a gap.
  if (number - 1 < fields_.size() && fields_[number - 1].number == number)
    return &fields_[number - 1];
  const auto found = std::ranges::lower_bound(fields_, number, {}, &FieldInfo::number);
  return found == fields_.end() || found->number != number ? nullptr : &*found;
}

// Logs a field that the type doesn't have, or has with another type. Newer servers may send new
// fields. If a server has other field numbers, most of its fields are logged.
void MessageType::logUnexpectedField(uint32_t number, const FieldInfo* info) const {
  constexpr size_t kMaxWarnings = 50;  // warnings for each type, whatever arrives
  // The size is tested first, so the set stops growing at the limit. After that, even new numbers
  // are no longer logged.
  if (loggedFieldNumbers_.size() == kMaxWarnings || !loggedFieldNumbers_.insert(number).second)
    return;
  if (info)
    logWarn("%s: received field %u with a type that doesn't fit %s", name_.c_str(), number,
            std::string(info->name).c_str());
  else
    logWarn("%s: received the unknown field %u", name_.c_str(), number);
}

// Writes the fields in the record's order, not by number. If it throws, bytes already holds the
// fields before; Protobuf::encode() then discards them.
void MessageType::encode(const Value& record, std::string& bytes) const {
  if (!record.isRecord()) throw ProgramError("expected a record for " + name_);
  for (const auto& [name, value] : record.fields()) {
    const FieldInfo* info = findField(name);
    if (!info) logError("%s has no field %s", name_.c_str(), std::string(name).c_str());
    if (!info || value.isNull()) continue;
    if (info->isRepeated && !value.isList())
      throw ProgramError("expected a list for the field " + std::string(name));

    const auto putField = [&](const Value& item) {
      putVarint(bytes, info->number << 3 | wireTypeOf(info->kind));
      putValue(bytes, *info, item);
    };
    if (info->isPacked) {
      // Packed items share one tag and one length, so they are collected first. An empty list is
      // written with length 0.
      std::string packedItems;
      for (const Value& item : value) putValue(packedItems, *info, item);
      putVarint(bytes, info->number << 3 | LengthPrefixed);
      putLengthPrefixed(bytes, packedItems);
    } else if (info->isRepeated) {
      std::ranges::for_each(value, putField);
    } else {
      putField(value);
    }
  }
}

Value MessageType::decode(std::string_view bytes, ZeroFields zeroFieldMode, int depth) const {
  if (depth > kMaxDepth) return {};
  std::vector<Field> fields;
  for (Reader reader(bytes); !reader.isAtEnd();) {
    RawField rawField;
    if (!reader.readField(rawField)) return {};
    const FieldInfo* info = findField(rawField.number);
    // Senders may pack a repeated number field or not, whatever the type says, so both forms are
    // accepted. Unpacked items arrive as separate fields and are pushed one by one below.
    const bool isReceivedPacked = info && info->isRepeated && rawField.wireType == LengthPrefixed &&
                                  wireTypeOf(info->kind) != LengthPrefixed;
    // The reader has already passed the content, so the loop goes on with the next tag.
    if (!info || (!isReceivedPacked && rawField.wireType != wireTypeOf(info->kind))) {
      logUnexpectedField(rawField.number, info);
      continue;
    }
    if (info->kind == Kind::Text && !isText(rawField.content))
      logUnexpectedField(rawField.number, info);

    // The items of a repeated field may be spread over the message, and they all go into the list
    // made for the first. If a single field arrives twice, the last value wins.
    auto field = std::ranges::find(fields, info->name, &Field::name);
    if (field == fields.end())
      field = fields.insert(field, {info->name, info->isRepeated ? Value::list() : Value()});
    if (isReceivedPacked) {
      if (readPackedNumbers(*info, rawField.content, field->value)) continue;
      logUnexpectedField(rawField.number, info);
      return {};
    }
    Value value = info->messageType
                      ? info->messageType->decode(rawField.content, zeroFieldMode, depth + 1)
                  : rawField.wireType == LengthPrefixed ? Value(rawField.content)
                                                        : fromBits(info->kind, rawField.bits);
    if (value.isNull()) {
      logUnexpectedField(rawField.number, info);
      return {};
    }
    if (info->isRepeated)
      field->value.push(std::move(value));
    else
      field->value = std::move(value);
  }
  // This has to wait until everything is read, as only then is it known which fields are missing.
  if (zeroFieldMode == ZeroFields::Omitted)
    for (const FieldInfo& info : fields_)
      if (!info.hasPresence && std::ranges::find(fields, info.name, &Field::name) == fields.end())
        fields.push_back({info.name, zeroOf(info.kind)});
  // The record gets a pointer to this type as its schema. Protobuf keeps replaced types in
  // ownedTypes_ too, so loading an update doesn't destroy them.
  return Value::record(std::move(fields), this);
}
