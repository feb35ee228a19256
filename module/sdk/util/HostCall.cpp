#include "module/sdk/util/HostCall.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"

namespace {

std::optional<Value> callMethod(std::string_view line, const Value& facts, const Object* owner,
                                const Host::Callback& callback) {
  const auto words = split(line, " ");
  const bool byName = host().facts.platform == "ios";
  Value arguments;
  for (size_t i = 1; i < words.size(); ++i) {
    const std::string& word = words[i];
    const std::string fact = word.substr(word.find('=') + 1);
    const bool isCallback = fact == "callback";
    if (isCallback && callback) continue;
    Value argument = isCallback ? Value() : hostArgument(fact, facts);
    if (argument.isNull()) {
      logWarn("the host method %s isn't called, since the fact %s is missing", words[0].c_str(),
              fact.substr(0, fact.find(':')).c_str());
      return {};
    }
    if (byName)
      arguments.set(word.substr(0, word.find_first_of("=:?")), std::move(argument));
    else
      arguments.push(std::move(argument));
  }
  return host().call(words[0], arguments, owner, callback);
}

}  // namespace

Value hostArgument(std::string_view word, const Value& facts) {
  if (word[0] == '\'') return word.substr(1, word.size() - 2);
  if (word[0] >= '0' && word[0] <= '9') return int(toNumber(word));
  const Value& fact = facts[word.substr(0, word.find_first_of(":?"))];
  if (fact.isNull()) return word.ends_with('?') ? Value("") : Value();
  if (word.ends_with(":int")) return fact.toInt();
  if (word.ends_with(":bool")) return fact.toBool();
  return fact.toText();
}

std::optional<Value> callHost(std::string_view line, const Value& facts, const Object* owner,
                              const Host::Callback& callback) {
  for (const std::string& method : split(line, " | "))
    if (auto answer = callMethod(method, facts, owner, callback)) return answer;
  return {};
}
