#include "host/ScriptedHost.h"

#include "engine/core/Errors.h"

std::optional<Value> ScriptedHost::call(const std::string& operation, const Value& arguments,
                                        const Object* owner, Callback callback) {
  calls.push_back({operation, arguments, owner, std::move(callback)});
  const auto result = answers.find(operation);
  if (result == answers.end()) return std::nullopt;
  return result->second;
}

void ScriptedHost::report(const std::string& operation, const Value& report) {
  for (const auto& call : std::vector(calls))
    if (call.operation == operation && call.callback && call.owner.alive())
      guarded([&] { call.callback(report); });
}

bool ScriptedHost::browse(const std::string& url) {
  call("openUrl", url, nullptr, {});
  return true;
}
