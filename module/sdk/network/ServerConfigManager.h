// The start-up configuration: where the servers are, what is the newest version, which features are
// on. One JSON object of the configuration server, kept as it came until the next fetch.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Object.h"
#include "engine/core/Value.h"
#include "module/config/Version.h"
#include "module/sdk/network/NetworkHelper.h"

class ServerConfigManager : public Object {
 public:
  // From the configured server, or from the one given. A failed fetch leaves everything as it was.
  void update(const Object* owner, std::function<void(bool fetched)> done, std::string server = {},
              double patience = NetworkHelper::kPatience);

  Value getGameServer() const;  // {ip, port}
  Version hallVersion() const { return Version::of(config_["hall"]); }
  std::string getServerHallDownloadUrl() const;
  std::string getJsonUrl(std::string_view name) const;  // of a remote configuration file
  Version getJsonVer(std::string_view name) const;
  std::string getAdJsonUrl() const { return getJsonUrl("ad"); }
  std::string getNoticeUrl() const { return config_["bin"]["popup"]["where_is_content"].toText(); }

  // Any other entry of the answer by its name: "share_url", "qq", "closedtip", …
  std::string text(std::string_view name) const { return config_[name].toText(); }
  bool flag(std::string_view name) const { return isSet(config_[name]); }
  const Value& bin() const { return config_["bin"]; }
  bool binFlag(std::string_view name) const { return isSet(bin()[name]); }
  bool isShowOnlinePeople() const { return bool(config_["online_people"]); }

 private:
  bool store(std::string_view answer);
  void useSecond();
  static bool isSet(const Value& value);

  Value config_;
};

ServerConfigManager& serverConfig();
