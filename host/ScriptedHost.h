// A host for tests. It returns the results that the test has set, and records all calls.
#pragma once

#include <map>
#include <vector>

#include "host/Host.h"

class ScriptedHost : public Host {
 public:
  explicit ScriptedHost(HostFacts facts = {}) : Host(std::move(facts)) {}

  struct Call {
    std::string operation;
    Value arguments;
    AliveCheck callbackOwner;
    Callback callback;
  };
  std::map<std::string, Value> results;  // results by operation; others aren't available
  std::vector<Call> calls;               // in order; an opened address is the operation "openUrl"

  std::optional<Value> call(const std::string& operation, const Value& arguments,
                            const Object* callbackOwner, Callback callback) override;

  // Sends a later result to all callers of an operation whose owners still exist.
  void sendResult(const std::string& operation, const Value& result);

 private:
  bool openInBrowser(const std::string& url) override;
};
