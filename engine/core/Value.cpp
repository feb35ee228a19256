/*
 * Stores small values directly in number_ and texts, lists and records in a shared,
 * reference-counted body. Copying a Value copies only the reference. Changes to a list or record
 * go through writableBody(), which first gives the Value its own body if others share it; reading
 * goes through body(), after a check of the kind. Field names are views into one table of interned
 * names, so records don't own them. Reads that find nothing return a reference to the same
 * constant null.
 */
#include "engine/core/Value.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <functional>
#include <memory>
#include <optional>
#include <unordered_map>
#include <unordered_set>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Schema.h"
#include "engine/core/Text.h"

namespace {
const Value kNull;

// is_transparent lets the set search with a string_view, without creating a string for each
// lookup.
struct TextHash : std::hash<std::string_view> {
  using is_transparent = void;
};

std::optional<int64_t> toInt64IfInRange(double number) {
  constexpr double kInt64Limit = 9223372036854775808.0;  // 2^63
  // Written as a negation so that NaN is rejected too. The upper limit is excluded because 2^63
  // itself doesn't fit, and converting a number out of range is undefined.
  if (!(number >= -kInt64Limit && number < kInt64Limit)) return {};
  return int64_t(number);
}

// Converts a text if all of it is a number.
template <class Number>
std::optional<Number> parseNumber(std::string_view text) {
  text = trim(text);
  if (text.find_first_not_of("+-.0123456789eE") != text.npos) return {};  // no "inf", no "nan"
  Number number;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The whole text must be used up. As an int64, "1.5" stops at the dot and gives nothing, and
  // toInt() then tries it as a double.
  if (error != std::errc() || end != text.data() + text.size()) return {};
  return number;
}

using Names = std::unordered_set<std::string, TextHash, std::equal_to<>>;
Names& allFieldNames() {
  static Names names;
  return names;
}

void logMissingField(const Schema& type, std::string_view field) {
  logError("%s has no field %.*s", type.name().c_str(), int(field.size()), field.data());
}
}  // namespace

// The views stay valid because names are never removed from the set, and an unordered_set doesn't
// move its elements when it grows.
std::string_view internedFieldName(std::string_view name) {
  Names& names = allFieldNames();
  const auto found = names.find(name);
  return found != names.end() ? *found : *names.emplace(name).first;
}

struct Value::Text : Object {
  explicit Text(std::string_view text) : text(text) {}
  std::string text;
};

struct Value::List : Object {
  std::vector<Value> items;
};

struct Value::Record : Object {
  Record() = default;
  Record(std::vector<Field> fields, const Schema* schema)
      : fields(std::move(fields)), schema(schema) {}
  // Leaves out the index, which the first search in the copy creates again if needed.
  Record(const Record& other) : Object(), fields(other.fields), schema(other.schema) {}

  // Up to here, searching the list is faster than hashing.
  static constexpr size_t kMaxUnindexedFields = 16;
  using IndexByName = std::unordered_map<std::string_view, size_t>;

  const Value* find(std::string_view name) const {
    if (fields.size() <= kMaxUnindexedFields) {
      for (const Field& field : fields)
        if (field.name == name) return &field.value;
      return nullptr;
    }
    if (!indexByName) {
      indexByName = std::make_unique<IndexByName>();
      // The size before the insertion is the position of the field. This holds only while all
      // names differ: a repeated name would not be inserted, and later positions would be too low.
      for (const Field& field : fields) indexByName->emplace(field.name, indexByName->size());
    }
    const auto found = indexByName->find(name);
    return found == indexByName->end() ? nullptr : &fields[found->second].value;
  }
  // Adding a field can move the others in memory, so references from earlier calls may become
  // invalid.
  Value& at(std::string_view name) {
    if (const Value* value = find(name)) return const_cast<Value&>(*value);
    fields.push_back({internedFieldName(name), {}});
    if (indexByName) indexByName->emplace(fields.back().name, indexByName->size());
    return fields.back().value;
  }
  void erase(std::string_view name) {
    const Value* value = find(name);
    if (!value) return;
    std::erase_if(fields, [value](const Field& field) { return &field.value == value; });
    // The fields behind the erased one have moved up, so the positions in the index are wrong now.
    indexByName.reset();
  }

  std::vector<Field> fields;
  const Schema* schema = nullptr;
  // For long records: created by the first search.
  mutable std::unique_ptr<IndexByName> indexByName;
};

// The cast isn't checked, so callers must check the kind first.
template <class Body>
const Body& Value::body() const {
  return static_cast<const Body&>(*body_);
}

// Returns the list or record for writing. Copies it first if other Values share it.
template <class Body>
Body& Value::writableBody(Kind kind) {
  if (isNull()) {
    kind_ = kind;
    body_ = make<Body>();
  }
  if (kind_ != kind)
    throw ProgramError(kind == Kind::List ? "the value isn't a list" : "the value isn't a record");
  // Copies one level only. Nested lists and records stay shared until they are written to
  // themselves.
  if (!body_.isOnlyRef()) body_ = make<Body>(body<Body>());
  return static_cast<Body&>(*body_);
}

Value::Value(std::string_view text) : kind_(Kind::Text), body_(make<Text>(text)) {}

// Uses set(), so if a name occurs twice, the last value wins.
Value::Value(std::initializer_list<Field> fields) : Value(record()) {
  for (const Field& field : fields) set(field.name, field.value);
}

Value::Value(const std::vector<Value>& items) : Value(list()) {
  writableBody<List>(Kind::List).items = items;
}

Value Value::list(std::initializer_list<Value> items) {
  Value value;
  // Writing to the null makes it a list even if there are no items, so list() gives an empty list
  // and not null.
  value.writableBody<List>(Kind::List).items = items;
  return value;
}

Value Value::record() { return record({}, nullptr); }

Value Value::record(std::vector<Field> fields, const Schema* schema) {
  Value value;
  value.kind_ = Kind::Record;
  value.body_ = make<Record>(std::move(fields), schema);
  return value;
}

int64_t Value::toInt(int64_t fallback) const {
  if (kind_ == Kind::Int || kind_ == Kind::Bool) return number_;
  // Tried as an integer first, since a double is exact only up to 2^53: "9007199254740993" would
  // lose its last digit.
  if (kind_ == Kind::Text)
    if (const auto number = parseNumber<int64_t>(body<Text>().text)) return *number;
  // NaN stands for "not a number" and fails the range check, which leads to the fallback.
  // Fractions are cut off: 1.9 gives 1.
  return toInt64IfInRange(toDouble(NAN)).value_or(fallback);
}

double Value::toDouble(double fallback) const {
  if (kind_ == Kind::Double) return std::bit_cast<double>(number_);
  if (kind_ == Kind::Int || kind_ == Kind::Bool) return double(number_);
  if (kind_ == Kind::Text) return parseNumber<double>(body<Text>().text).value_or(fallback);
  return fallback;
}

bool Value::toBool(bool fallback) const {
  if (kind_ == Kind::Text && body<Text>().text == "true") return true;
  if (kind_ == Kind::Text && body<Text>().text == "false") return false;
  // Other texts count as numbers, so "0" is false. A text that isn't a number gives the fallback,
  // which passes through as 1 or 0.
  return toDouble(fallback) != 0;
}

std::string Value::toText(std::string_view fallback) const {
  if (kind_ == Kind::Text) return body<Text>().text;
  if (kind_ == Kind::Int) return std::to_string(number_);
  // 14 digits hide the rounding errors of doubles: 0.1 + 0.2 gives "0.3". A whole number such as
  // 2.0 gives "2".
  if (kind_ == Kind::Double) return textf("%.14g", toDouble());
  if (kind_ == Kind::Bool) return number_ ? "true" : "false";
  return std::string(fallback);
}

size_t Value::size() const { return isRecord() ? body<Record>().fields.size() : end() - begin(); }

const Value& Value::item(size_t index) const {
  // A negative index has become a huge size_t and gives null as well. So does any index if the
  // value isn't a list, since its range is empty.
  return index < size_t(end() - begin()) ? begin()[index] : kNull;
}

const Value* Value::find(std::string_view name) const {
  return isRecord() ? body<Record>().find(name) : nullptr;
}

const Value& Value::operator[](std::string_view name) const& {
  if (const Value* found = find(name)) return *found;
  if (schema() && !schema()->has(name)) logMissingField(*schema(), name);
  return kNull;
}

bool Value::has(std::string_view name) const {
  if (find(name)) return true;
  if (schema() && !allFieldNames().contains(name)) logMissingField(*schema(), name);
  return false;
}

bool Value::contains(const Value& item) const { return std::find(begin(), end(), item) != end(); }

Value& Value::at(size_t index) {
  // Checked before writableBody(), so a failed call neither copies the list nor turns a null into
  // one.
  if (index >= size_t(end() - begin()))
    throw ProgramError(textf("index %zu is out of range in a list of %zu", index, size()));
  return writableBody<List>(Kind::List).items[index];
}

Value& Value::at(std::string_view name) { return writableBody<Record>(Kind::Record).at(name); }

// The value is passed as a copy, so a record can be set as a field of itself: the copy shares the
// body, which makes writableBody() create a new one instead of a cycle.
void Value::set(std::string_view name, Value value) { at(name) = std::move(value); }

void Value::push(Value item) { writableBody<List>(Kind::List).items.push_back(std::move(item)); }

void Value::erase(std::string_view name) {
  if (isRecord()) writableBody<Record>(Kind::Record).erase(name);
}

void Value::eraseAt(size_t index) {
  // Also returns here if the value isn't a list, so writableBody() can't throw.
  if (index >= size_t(end() - begin())) return;
  auto& items = writableBody<List>(Kind::List).items;
  items.erase(items.begin() + ptrdiff_t(index));
}

// Merging an empty record, or a value that isn't a record, changes nothing; a null then stays
// null.
void Value::merge(const Value& record) {
  const Value recordCopy = record;  // a copy, since it may be a part of this one
  for (const Field& field : recordCopy.fields()) set(field.name, field.value);
}

// Both ends are null pointers if the value isn't a list. Their difference is 0, which size(),
// item() and the range checks rely on.
const Value* Value::begin() const { return isList() ? body<List>().items.data() : nullptr; }

const Value* Value::end() const { return isList() ? begin() + body<List>().items.size() : nullptr; }

const std::vector<Field>& Value::fields() const& {
  static const std::vector<Field> noFields;
  return isRecord() ? body<Record>().fields : noFields;
}

// Two integers are compared exactly, other pairs of numbers as doubles, so 2 equals 2.0. A bool
// isn't a number here: true differs from 1.
bool Value::operator==(const Value& other) const {
  if (isNumber() && other.isNumber())
    return kind_ == other.kind_ && kind_ == Kind::Int ? number_ == other.number_
                                                      : toDouble() == other.toDouble();
  if (kind_ != other.kind_) return false;
  // Bools and nulls have no body, so they end here and number_ decides. For a shared body this
  // saves comparing the contents.
  if (body_ == other.body_) return number_ == other.number_;
  if (isText()) return body<Text>().text == other.body<Text>().text;
  if (isList()) return std::equal(begin(), end(), other.begin(), other.end());
  // The order of the fields and the schema don't matter. Names are unique, so with equal sizes it
  // is enough to look up the fields of one side.
  return size() == other.size() && std::ranges::all_of(fields(), [&other](const Field& field) {
           const Value* otherValue = other.body<Record>().find(field.name);
           return otherValue && *otherValue == field.value;
         });
}

const Schema* Value::schema() const { return isRecord() ? body<Record>().schema : nullptr; }

// Other Values that share the record keep their schema, since it is copied first. A null becomes
// an empty record.
void Value::setSchema(const Schema* schema) { writableBody<Record>(Kind::Record).schema = schema; }

// Calls itself for nested values, for example {gold: 5, items: [1, "a"]}. Quotes inside a text
// aren't escaped, so the result can't be parsed reliably.
std::string describe(const Value& value) {
  if (value.isNull()) return "null";
  if (value.isText()) return '"' + value.toText() + '"';
  if (!value.isList() && !value.isRecord()) return value.toText();
  std::string text;
  // Only one of the two loops has something to do: a record has no items, and a list has no
  // fields.
  for (const Value& item : value) text += (text.empty() ? "" : ", ") + describe(item);
  for (const Field& field : value.fields())
    text += (text.empty() ? "" : ", ") + std::string(field.name) + ": " + describe(field.value);
  return value.isList() ? '[' + text + ']' : '{' + text + '}';
}
