/*
 * Converts JSON texts to Values and back. For reading, the nlohmann parser reports what it finds
 * as events, and a handler keeps a stack of the containers that are still open. A finished value
 * goes into the innermost of them, or becomes the result if the stack is empty. For writing, a
 * recursive function appends to one string and leaves the formatting of scalars and names to the
 * library. A text that can't be parsed gives null and a log entry.
 */
#include "engine/file/Json.h"

#include <nlohmann/json.hpp>

#include "engine/core/Log.h"

namespace {
using nlohmann::json;

// Deeper texts are rejected as an attack: recursive functions could overflow the stack.
constexpr size_t kMaxDepth = 200;

// Gets the parser's events and builds the value from them.
class Builder : public nlohmann::json_sax<json> {
 public:
  Value result;
  size_t errorPosition = 0;

  bool null() override { return add({}); }
  bool boolean(bool value) override { return add(value); }
  bool number_integer(int64_t value) override { return add(value); }
  bool number_unsigned(uint64_t value) override {
    // Numbers up to INT64_MAX stay exact integers. Larger ones, such as 9223372036854775808,
    // become doubles and may lose their last digits.
    return add(value > INT64_MAX ? Value(double(value)) : Value(value));
  }
  bool number_float(double value, const std::string&) override { return add(value); }
  bool string(std::string& text) override { return add(text); }
  bool binary(json::binary_t&) override { return false; }
  bool start_object(size_t) override { return beginContainer(Value::record()); }
  bool start_array(size_t) override { return beginContainer(Value::list()); }
  bool end_object() override { return endContainer(); }
  bool end_array() override { return endContainer(); }
  bool key(std::string& name) override {
    // The key arrives before its value. It waits here until add() uses it; a container nested in
    // between has its own entry, so its keys don't overwrite this one.
    openContainers_.back().nextKey = std::move(name);
    return true;
  }
  bool parse_error(size_t position, const std::string&, const json::exception&) override {
    errorPosition = position;
    return false;
  }

 private:
  struct OpenContainer {
    Value value;
    std::string nextKey;
  };

  bool add(Value value) {
    if (openContainers_.empty())
      result = std::move(value);
    else if (openContainers_.back().value.isList())
      openContainers_.back().value.push(std::move(value));
    else
      openContainers_.back().value.set(openContainers_.back().nextKey, std::move(value));
    return true;
  }
  bool beginContainer(Value value) {
    openContainers_.push_back({std::move(value), {}});
    // Returning false stops the parser. 200 open containers are accepted, and the 201st ends the
    // parse.
    return openContainers_.size() <= kMaxDepth;
  }
  bool endContainer() {
    // The container is taken off the stack before it is added, so that add() sees its parent as
    // the innermost one, or an empty stack for the outermost.
    Value value = std::move(openContainers_.back().value);
    openContainers_.pop_back();
    return add(std::move(value));
  }

  std::vector<OpenContainer> openContainers_;
};

void appendJson(std::string& text, const Value& value) {
  const auto writeScalar = [&text](const json& scalar) {
    // Writes without line breaks. Bytes that aren't valid UTF-8 are replaced; with the library's
    // default setting they would throw.
    text += scalar.dump(-1, ' ', false, json::error_handler_t::replace);
  };
  switch (value.kind()) {
    case Value::Kind::Null:
      return writeScalar(nullptr);
    case Value::Kind::Bool:
      return writeScalar(value.toBool());
    case Value::Kind::Int:
      return writeScalar(value.toInt());
    case Value::Kind::Double:
      return writeScalar(value.toDouble());
    case Value::Kind::Text:
      return writeScalar(value.toText());
    case Value::Kind::List: {
      char itemPrefix = '[';
      for (const Value& item : value) {
        // The first item gets the opening bracket and later ones a comma: "[1", ",2" and then "]".
        text += std::exchange(itemPrefix, ',');
        appendJson(text, item);
      }
      // An empty list has not written its opening bracket yet, so both are added here.
      text += value.empty() ? "[]" : "]";
      return;
    }
    case Value::Kind::Record: {
      char itemPrefix = '{';
      for (const Field& field : value.fields()) {
        text += std::exchange(itemPrefix, ',');
        writeScalar(field.name);
        text += ':';
        appendJson(text, field.value);
      }
      text += value.empty() ? "{}" : "}";
    }
  }
}
}  // namespace

Value parseJson(std::string_view text, const std::string& sourceName) {
  Builder builder;
  if (json::sax_parse(text, &builder)) return builder.result;
  const std::string_view precedingText = text.substr(0, builder.errorPosition);
  const size_t line = 1 + size_t(std::ranges::count(precedingText, '\n'));
  logError("%s:%zu:%zu: not valid JSON", sourceName.c_str(), line,
           precedingText.size() - (precedingText.rfind('\n') + 1));
  return {};
}

std::string toJson(const Value& value) {
  std::string text;
  appendJson(text, value);
  return text;
}
