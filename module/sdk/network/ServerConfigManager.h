// The start-up configuration: addresses of servers, the newest versions, and which features are on.
// It is a JSON object from the configuration server. docs/deployment.md describes its fields.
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
  // Requests the configuration, from the server in the settings or from `serverAddress`
  // ("host:port"). If that fails, the previous one is kept.
  void update(const Object* owner, std::function<void(bool isFetched)> done,
              std::string serverAddress = {}, double idleTimeout = NetworkHelper::kIdleTimeout);

  Value getGameServer() const;  // {ip, port}
  Version hallVersion() const { return Version::of(startupConfig_["hall"]); }
  std::string getServerHallDownloadUrl() const;
  std::string getJsonUrl(std::string_view name) const;  // the address of a table
  Version getJsonVer(std::string_view name) const;
  std::string getAdJsonUrl() const { return getJsonUrl("ad"); }
  std::string getNoticeUrl() const {
    return startupConfig_["bin"]["popup"]["where_is_content"].toText();
  }

  // Other fields by name, such as "share_url", "qq" or "closedtip".
  std::string text(std::string_view name) const { return startupConfig_[name].toText(); }
  bool isFlagOn(std::string_view name) const { return isTrue(startupConfig_[name]); }
  // The field "bin": the newest package, and options such as "hideguest".
  const Value& packageConfig() const { return startupConfig_["bin"]; }
  bool isPackageOptionOn(std::string_view name) const { return isTrue(packageConfig()[name]); }
  bool isShowOnlinePeople() const { return bool(startupConfig_["online_people"]); }

 private:
  bool applyReply(std::string_view reply);
  void applySecondConfig();  // a build that isn't released yet uses the fields in "second"
  static bool isTrue(const Value& value);

  Value startupConfig_;
};

ServerConfigManager& serverConfig();
