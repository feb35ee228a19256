/*
 * Records each call before it looks for a prepared result, so a test also sees the calls that had
 * none. Callbacks stay in the record until sendResult() runs them, and they can run more than
 * once.
 */
#include "host/ScriptedHost.h"

#include "engine/core/Errors.h"

std::optional<Value> ScriptedHost::call(const std::string& operation, const Value& arguments,
                                        const Object* callbackOwner, Callback callback) {
  calls.push_back({operation, arguments, callbackOwner, std::move(callback)});
  const auto result = results.find(operation);
  if (result == results.end()) return std::nullopt;
  return result->second;
}

void ScriptedHost::sendResult(const std::string& operation, const Value& result) {
  // Loops over a copy, because a callback may call the host again, which adds to calls and would
  // invalidate the iterators.
  for (const auto& call : std::vector(calls))
    if (call.operation == operation && call.callback && call.callbackOwner.isAlive())
      runAndReportErrors([&] { call.callback(result); });
}

bool ScriptedHost::openInBrowser(const std::string& url) {
  call("openUrl", url, nullptr, {});
  return true;
}
