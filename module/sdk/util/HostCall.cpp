#include "module/sdk/util/HostCall.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"

namespace {

std::optional<Value> callMethod(std::string_view line, const Value& facts, const Object* owner,
                                const Host::Callback& callback) {
  const auto fields = split(line, " ");
  const bool isNamed = host().facts.platform == "ios";
  Value arguments;
  for (size_t i = 1; i < fields.size(); ++i) {
    const std::string& field = fields[i];
    const std::string factName = field.substr(field.find('=') + 1);
    const bool isCallback = factName == "callback";
    if (isCallback && callback) continue;
    Value argument = isCallback ? Value() : hostArgument(factName, facts);
    if (argument.isNull()) {
      logWarn("the host method %s isn't called, since the fact %s is missing", fields[0].c_str(),
              factName.substr(0, factName.find(':')).c_str());
      return {};
    }
    if (isNamed)
      arguments.set(field.substr(0, field.find_first_of("=:?")), std::move(argument));
    else
      arguments.push(std::move(argument));
  }
  return host().call(fields[0], arguments, owner, callback);
}

}  // namespace

Value hostArgument(std::string_view field, const Value& facts) {
  if (field[0] == '\'') return field.substr(1, field.size() - 2);
  if (field[0] >= '0' && field[0] <= '9') return int(toNumber(field));
  const Value& fact = facts[field.substr(0, field.find_first_of(":?"))];
  if (fact.isNull()) return field.ends_with('?') ? Value("") : Value();
  if (field.ends_with(":int")) return fact.toInt();
  if (field.ends_with(":bool")) return fact.toBool();
  return fact.toText();
}

std::optional<Value> callHost(std::string_view line, const Value& facts, const Object* owner,
                              const Host::Callback& callback) {
  for (const std::string& method : split(line, " | "))
    if (auto answer = callMethod(method, facts, owner, callback)) return answer;
  return {};
}
