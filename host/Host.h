// The interface to the host application, which controls the device, its stores and its browser. A
// phone's host offers about 170 operations, a desktop's only a few. So operations are called by
// name, and the caller chooses a default if one isn't available:
//   host().call("getDeviceModel").value_or("unknow").toText()
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/core/Object.h"
#include "engine/core/Value.h"

struct HostFacts {
  std::string platform = "windows";  // also for Linux; or "android", "ios", "mac"
  std::string channel;               // the distribution channel of this build; five digits
  std::string packageVersion;        // "major.minor"
  std::string appTitle;
  std::string copyright;  // "" if there is none
};

class Host {
 public:
  explicit Host(HostFacts facts);  // host() then returns this one
  virtual ~Host();                 // host() then returns the previous one again
  Host(const Host&) = delete;

  const HostFacts facts;

  // Returns nothing if the operation isn't available. Later results are passed to the callback,
  // unless its owner has been deleted.
  using Callback = std::function<void(const Value& result)>;
  virtual std::optional<Value> call(const std::string& operation, const Value& arguments = {},
                                    const Object* callbackOwner = nullptr,
                                    Callback callback = {}) = 0;

  // Starts the system's installer. That is another program, so this allows others to read the file.
  // Returns false if packages aren't installed this way.
  bool installPackage(const std::string& path);
  bool openUrl(const std::string& url);  // in the system's browser; web addresses only

  // For the crash reports of the host, if it has any.
  void reportError(const std::string& message);
  void setCrashUser(const std::string& userId);

 private:
  virtual bool openInBrowser(const std::string& url) = 0;

  Host* const previousHost_;
};

Host& host();
