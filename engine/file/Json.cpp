#include "engine/file/Json.h"

#include <nlohmann/json.hpp>

#include "engine/core/Log.h"

namespace {
using nlohmann::json;

// Deeper texts are rejected as an attack: recursive functions could overflow the stack.
constexpr size_t kDeepest = 200;

// Gets the parser's events and builds the value from them.
class Builder : public nlohmann::json_sax<json> {
 public:
  Value result;
  size_t errorAt = 0;

  bool null() override { return add({}); }
  bool boolean(bool value) override { return add(value); }
  bool number_integer(int64_t value) override { return add(value); }
  bool number_unsigned(uint64_t value) override {
    return add(value > INT64_MAX ? Value(double(value)) : Value(value));
  }
  bool number_float(double value, const std::string&) override { return add(value); }
  bool string(std::string& text) override { return add(text); }
  bool binary(json::binary_t&) override { return false; }
  bool start_object(size_t) override { return open(Value::record()); }
  bool start_array(size_t) override { return open(Value::list()); }
  bool end_object() override { return close(); }
  bool end_array() override { return close(); }
  bool key(std::string& name) override {
    open_.back().key = std::move(name);
    return true;
  }
  bool parse_error(size_t position, const std::string&, const json::exception&) override {
    errorAt = position;
    return false;
  }

 private:
  struct Open {
    Value value;
    std::string key;  // of the next value
  };

  bool add(Value value) {
    if (open_.empty())
      result = std::move(value);
    else if (open_.back().value.isList())
      open_.back().value.push(std::move(value));
    else
      open_.back().value.set(open_.back().key, std::move(value));
    return true;
  }
  bool open(Value value) {
    open_.push_back({std::move(value), {}});
    return open_.size() <= kDeepest;
  }
  bool close() {
    Value whole = std::move(open_.back().value);
    open_.pop_back();
    return add(std::move(whole));
  }

  std::vector<Open> open_;
};

void write(std::string& text, const Value& value) {
  const auto plain = [&text](const json& scalar) {
    text += scalar.dump(-1, ' ', false, json::error_handler_t::replace);
  };
  switch (value.kind()) {
    case Value::Kind::Null:
      return plain(nullptr);
    case Value::Kind::Bool:
      return plain(value.toBool());
    case Value::Kind::Int:
      return plain(value.toInt());
    case Value::Kind::Double:
      return plain(value.toDouble());
    case Value::Kind::Text:
      return plain(value.toText());
    case Value::Kind::List: {
      char before = '[';
      for (const Value& item : value) {
        text += std::exchange(before, ',');
        write(text, item);
      }
      text += value.empty() ? "[]" : "]";
      return;
    }
    case Value::Kind::Record: {
      char before = '{';
      for (const Field& field : value.fields()) {
        text += std::exchange(before, ',');
        plain(field.name);
        text += ':';
        write(text, field.value);
      }
      text += value.empty() ? "{}" : "}";
    }
  }
}
}  // namespace

Value parseJson(std::string_view text, const std::string& name) {
  Builder builder;
  if (json::sax_parse(text, &builder)) return builder.result;
  const std::string_view before = text.substr(0, builder.errorAt);
  const size_t line = 1 + size_t(std::ranges::count(before, '\n'));
  logError("%s:%zu:%zu: not valid JSON", name.c_str(), line,
           before.size() - (before.rfind('\n') + 1));
  return {};
}

std::string toJson(const Value& value) {
  std::string text;
  write(text, value);
  return text;
}
