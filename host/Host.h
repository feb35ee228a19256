// What the program runs in: the shell that owns the device, its stores and its browser. A phone's
// shell offers some 170 operations, a desktop's next to none, so they are called by name, and
// whoever calls says what holds where there is no answer:
//   host().call("getDeviceModel").value_or("unknow").toText()
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/core/Object.h"
#include "engine/core/Value.h"

struct HostFacts {
  std::string platform = "windows";  // or "android", "ios", "mac"
  std::string channel;               // where this build is given out; five digits
  std::string packageVersion;        // "major.minor"
  std::string appTitle;
  std::string copyright;  // empty when there is none
};

class Host {
 public:
  explicit Host(HostFacts facts);  // from now on host() answers this one
  virtual ~Host();                 // and then the one before it again
  Host(const Host&) = delete;

  const HostFacts facts;

  // Nothing means "not available here". What an operation has to tell later goes to the callback,
  // for as long as its owner lives.
  using Callback = std::function<void(const Value& report)>;
  virtual std::optional<Value> call(const std::string& operation, const Value& arguments = {},
                                    const Object* owner = nullptr, Callback callback = {}) = 0;

  // By the system's installer, another program, which has to be able to read the file. False where
  // packages are not installed this way.
  bool installPackage(const std::string& path);
  bool openUrl(const std::string& url);  // in the system's browser; web addresses only

  // For the shell's crash reports, where it keeps any.
  void reportScriptError(const std::string& message, const std::string& traceback);
  void setCrashUser(const std::string& userId);

 private:
  virtual bool browse(const std::string& url) = 0;

  Host* const previous_;
};

Host& host();
