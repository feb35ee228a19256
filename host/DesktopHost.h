// A desktop has a browser, a clipboard and a screen that sleeps, and nothing else to offer. The
// facts come from the deployment's settings.
#pragma once

#include "host/Host.h"

std::string environment(const char* name);  // "" also when it isn't set
std::string usualHome();                    // where its programs keep their data, by custom

class DesktopHost : public Host {
 public:
  explicit DesktopHost(const Value& settings = {});

  std::optional<Value> call(const std::string& operation, const Value& arguments,
                            const Object* owner, Callback callback) override;

 private:
  bool browse(const std::string& url) override;
};
