// The host on a desktop. It only offers a browser, a clipboard and a screen that can stay on. Its
// HostFacts come from the deployment's settings.
#pragma once

#include "host/Host.h"

std::string environmentVariable(const char* name);  // "" if it isn't set
std::string defaultHomeFolder();                    // the usual folder for the game's data

class DesktopHost : public Host {
 public:
  explicit DesktopHost(const Value& settings = {});

  std::optional<Value> call(const std::string& operation, const Value& arguments,
                            const Object* owner, Callback callback) override;

 private:
  bool openInBrowser(const std::string& url) override;
};
