// A desktop has a browser and nothing else to offer. The facts come from the deployment's settings.
#pragma once

#include "host/Host.h"

class DesktopHost : public Host {
 public:
  explicit DesktopHost(const Value& settings = {});

  std::optional<Value> call(const std::string&, const Value&, const Object*, Callback) override {
    return std::nullopt;
  }

 private:
  bool browse(const std::string& url) override;
};
