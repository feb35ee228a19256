// A piece of data whose shape is known only at run time: a decoded message, a JSON file, a table
// row, an event's argument. Null, bool, int64, double, text, list or record.
//
// Reading what is not there gives null, and null reads as 0, "", false: no checks on the way down.
//   reply["player"]["gold"].toInt()
// has() tells an absent field from a 0. Copies are cheap (shared until written) and independent.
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
  // A record from fields that all differ and whose names came from fieldName().
  static Value record(std::vector<Field> fields, const Schema* schema);

  Kind kind() const { return kind_; }
  bool isNull() const { return kind_ == Kind::Null; }
  bool isNumber() const { return kind_ == Kind::Int || kind_ == Kind::Double; }
  bool isText() const { return kind_ == Kind::Text; }
  bool isList() const { return kind_ == Kind::List; }
  bool isRecord() const { return kind_ == Kind::Record; }
  // Anything but null and false.
  explicit operator bool() const { return !isNull() && (kind_ != Kind::Bool || number_ != 0); }

  // Numbers, booleans and numeric texts read as one another; everything else gives the default.
  int64_t toInt(int64_t otherwise = 0) const;
  double toDouble(double otherwise = 0) const;
  bool toBool(bool otherwise = false) const;  // the texts "true" and "1" count as true
  std::string toText(std::string_view otherwise = "") const;

  // Lists and records.
  size_t size() const;
  bool empty() const { return size() == 0; }
  const Value& operator[](std::integral auto index) const& {  // from 0; null when there is none
    return item(size_t(index));
  }
  const Value& operator[](std::string_view name) const&;
  const Value& operator[](const char* name) const& { return (*this)[std::string_view(name)]; }
  // Of one that is about to go.
  Value operator[](const auto& part) const&& { return (*this)[part]; }
  bool has(std::string_view name) const;
  bool contains(const Value& item) const;  // a list

  // Writing makes a null into a list or record, and a copy of what others still hold. What at()
  // gives is for writing at once: it is no longer one's own after the whole was copied.
  Value& at(size_t index);           // an item that exists
  Value& at(std::string_view name);  // a field, made when it is missing
  void set(std::string_view name, Value value);
  void push(Value item);
  void erase(std::string_view name);
  void eraseAt(size_t index);
  void merge(const Value& record);  // its fields replace the own ones

  // for (const Value& item : list); a record iterates over nothing here, use fields().
  const Value* begin() const;
  const Value* end() const;
  const std::vector<Field>& fields() const&;  // in the order they were set
  void fields() const&& = delete;             // a loop would outlive a temporary

  bool operator==(const Value& other) const;

  // A record that came as a message knows its type: reading a field that the type lacks is logged
  // as an error. has() may be asked for what only other types have.
  const Schema* schema() const;
  void setSchema(const Schema* schema);

 private:
  struct Text;
  struct List;
  struct Record;

  template <class Body>
  const Body& body() const;
  template <class Body>
  Body& own(Kind kind);
  const Value& item(size_t index) const;
  const Value* find(std::string_view name) const;

  Kind kind_ = Kind::Null;
  int64_t number_ = 0;  // or the bits of a double
  Ref<Object> body_;
};

// A record's field. Names of fields live as long as the program.
struct Field {
  std::string_view name;
  Value value;
};

std::string_view fieldName(std::string_view name);

// One line of text that a person can read, for logs and tests.
std::string describe(const Value& value);
