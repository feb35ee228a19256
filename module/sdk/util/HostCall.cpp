/*
 * Turns a written call into a call of the host. callHost() splits the text at " | " and tries the
 * alternatives from left to right until one gives an answer. For each, callMethod() collects the
 * arguments, whose values hostArgument() takes from the text itself or from the facts. If a value
 * is missing, the method isn't called and the next alternative gets its turn.
 */
#include "module/sdk/util/HostCall.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"

namespace {

std::optional<Value> callMethod(std::string_view callDescription, const Value& facts,
                                const Object* owner, const Host::Callback& callback) {
  const auto words = split(callDescription, " ");
  // On iOS the arguments form a record with their names as keys; elsewhere they are a list, so
  // their order in the description counts.
  const bool hasNamedArguments = host().facts.platform == "ios";
  Value arguments;
  for (size_t i = 1; i < words.size(); ++i) {
    const std::string& word = words[i];
    // "level=vipLevel:int" passes the fact vipLevel under the name level. Without "=", find()
    // returns npos, and npos + 1 is 0, so the whole word is used.
    const std::string argumentText = word.substr(word.find('=') + 1);
    const bool isCallback = argumentText == "callback";
    // The callback is handed to the host separately. If the caller gave none, the value stays null
    // and the method is skipped.
    if (isCallback && callback) continue;
    Value argument = isCallback ? Value() : hostArgument(argumentText, facts);
    if (argument.isNull()) {
      logWarn("the host method %s isn't called, since the fact %s is missing", words[0].c_str(),
              argumentText.substr(0, argumentText.find(':')).c_str());
      return {};
    }
    if (hasNamedArguments)
      arguments.set(word.substr(0, word.find_first_of("=:?")), std::move(argument));
    else
      arguments.push(std::move(argument));
  }
  return host().call(words[0], arguments, owner, callback);
}

}  // namespace

// 'abc' in quotes is the text abc, and 12 is a number. Otherwise the text names a fact: "nick?"
// gives "" if nick is missing, while "nick" gives null. The text must not be empty.
Value hostArgument(std::string_view argumentText, const Value& facts) {
  if (argumentText[0] == '\'') return argumentText.substr(1, argumentText.size() - 2);
  if (argumentText[0] >= '0' && argumentText[0] <= '9') return int(toNumber(argumentText));
  const Value& fact = facts[argumentText.substr(0, argumentText.find_first_of(":?"))];
  if (fact.isNull()) return argumentText.ends_with('?') ? Value("") : Value();
  if (argumentText.ends_with(":int")) return fact.toInt();
  if (argumentText.ends_with(":bool")) return fact.toBool();
  return fact.toText();
}

std::optional<Value> callHost(std::string_view callDescription, const Value& facts,
                              const Object* owner, const Host::Callback& callback) {
  for (const std::string& alternative : split(callDescription, " | "))
    if (auto answer = callMethod(alternative, facts, owner, callback)) return answer;
  return {};
}
