// The shell of a test: answers what the test has set, and keeps what it was asked.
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
    AliveCheck owner;
    Callback callback;
  };
  std::map<std::string, Value> answers;  // by operation; what is missing here is not available
  std::vector<Call> calls;               // in order; an opened address is the operation "openUrl"

  std::optional<Value> call(const std::string& operation, const Value& arguments,
                            const Object* owner, Callback callback) override;

  // What the shell has to tell later: goes to everybody who called the operation and still lives.
  void report(const std::string& operation, const Value& report);

 private:
  bool browse(const std::string& url) override;
};
