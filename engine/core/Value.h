// Data whose structure is known only at run time, such as a decoded message or a JSON file. A Value
// is null, a bool, an int64, a double, a text, a list or a record (named fields).
//
// Reading a field that doesn't exist gives null, and null converts to 0, "" and false. So nested
// values need no checks:
//   reply["player"]["gold"].toInt()
// has() distinguishes a missing field from a 0.
//
// Copies are independent, and cheap: they share their data until one of them is changed.
#pragma once

#include <bit>
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"

class Schema;
struct Field;

class Value {
 public:
  enum class Kind : uint8_t { Null, Bool, Int, Double, Text, List, Record };

  Value() = default;
  Value(std::nullptr_t) {}
  Value(std::integral auto value)  // a bool stays a bool
      : kind_(std::same_as<decltype(value), bool> ? Kind::Bool : Kind::Int),
        number_(int64_t(value)) {}
  Value(std::floating_point auto value)
      : kind_(Kind::Double), number_(std::bit_cast<int64_t>(double(value))) {}
  Value(const char* text) : Value(std::string_view(text)) {}
  Value(std::string_view text);
  Value(const std::string& text) : Value(std::string_view(text)) {}
  Value(std::initializer_list<Field> fields);  // a record: {{"giftId", id}, {"count", 2}}
  Value(const std::vector<Value>& items);

  Value(const Value&) = default;
  Value(Value&& other) noexcept { swap(other); }  // leaves null behind
  Value& operator=(Value other) noexcept {
    swap(other);
    return *this;
  }
  void swap(Value& other) noexcept {
    std::swap(kind_, other.kind_);
    std::swap(number_, other.number_);
    std::swap(body_, other.body_);
  }

  static Value list(std::initializer_list<Value> items = {});
  static Value record();
  // Doesn't check the fields: their names must differ, and come from internedFieldName().
  static Value record(std::vector<Field> fields, const Schema* schema);

  Kind kind() const { return kind_; }
  bool isNull() const { return kind_ == Kind::Null; }
  bool isNumber() const { return kind_ == Kind::Int || kind_ == Kind::Double; }
  bool isText() const { return kind_ == Kind::Text; }
  bool isList() const { return kind_ == Kind::List; }
  bool isRecord() const { return kind_ == Kind::Record; }
  // False only for null and false. A 0 is true.
  explicit operator bool() const { return !isNull() && (kind_ != Kind::Bool || number_ != 0); }

  // Numbers, booleans and texts such as "12" convert to one another. Others give the fallback.
  int64_t toInt(int64_t fallback = 0) const;
  double toDouble(double fallback = 0) const;
  bool toBool(bool fallback = false) const;  // the texts "true" and "1" count as true
  std::string toText(std::string_view fallback = "") const;

  // Lists and records.
  size_t size() const;
  bool empty() const { return size() == 0; }
  const Value& operator[](std::integral auto index) const& {  // null if out of range
    return item(size_t(index));
  }
  const Value& operator[](std::string_view name) const&;
  const Value& operator[](const char* name) const& { return (*this)[std::string_view(name)]; }
  // On a temporary: returns a copy, since a reference would dangle.
  Value operator[](const auto& key) const&& { return (*this)[key]; }
  bool has(std::string_view name) const;
  bool contains(const Value& item) const;  // for lists

  // Writing to a null makes it a list or a record. Don't keep the reference that at() returns: if
  // the whole Value is copied later, writing to the reference changes both.
  Value& at(size_t index);           // throws if out of range
  Value& at(std::string_view name);  // adds the field if it is missing
  void set(std::string_view name, Value value);
  void push(Value item);
  void erase(std::string_view name);
  void eraseAt(size_t index);
  void merge(const Value& record);  // adds its fields, replacing those of the same name

  // For lists: for (const Value& item : list). For a record, loop over fields().
  const Value* begin() const;
  const Value* end() const;
  const std::vector<Field>& fields() const&;  // in the order they were set
  void fields() const&& = delete;             // it would dangle in a loop

  bool operator==(const Value& other) const;

  // The message type, if the record is a decoded message. Reading a field that this type doesn't
  // have is logged as an error. has() logs one only if no type has such a field, because callers
  // also use it to distinguish messages of different types.
  const Schema* schema() const;
  void setSchema(const Schema* schema);

 private:
  struct Text;
  struct List;
  struct Record;

  template <class Body>
  const Body& body() const;
  template <class Body>
  Body& writableBody(Kind kind);
  const Value& item(size_t index) const;
  const Value* find(std::string_view name) const;

  Kind kind_ = Kind::Null;
  int64_t number_ = 0;  // or the bits of a double
  Ref<Object> body_;
};

struct Field {
  std::string_view name;
  Value value;
};

// Returns the same name in memory that stays valid until the program ends.
std::string_view internedFieldName(std::string_view name);

// The value as one line of readable text, for logs and tests.
std::string describe(const Value& value);
