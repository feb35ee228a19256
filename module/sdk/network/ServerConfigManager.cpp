#include "module/sdk/network/ServerConfigManager.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Json.h"
#include "host/Host.h"
#include "module/config/config.h"
#include "module/sdk/util/Util.h"
#include "module/sdk/util/VQInterface.h"

namespace {

// Whether the configuration contains what is needed to log in and to update. Otherwise it is
// rejected.
bool isComplete(const Value& startupConfig) {
  return startupConfig["bin"]["popup"].isRecord() && startupConfig["hall"].isRecord();
}

// If a later answer doesn't contain these fields, their previous values are kept.
const char* const kKeptFields[] = {
    "officialwhere", "probability_notice", "sms_code_url",      "qq", "tel",
    "qqurl",         "closedtip",          "ios_verify_version"};

// The fields that the second configuration replaces, see applySecondConfig().
const char* const kReplacedFields[] = {
    "game_server_ip", "game_server_port", "closed",        "bin",           "hall",
    "config_url",     "config_list",      "active_ad_url", "online_people", "share_url"};

// Copies all fields of `other` that have a value, also in nested records. The rest is kept.
void mergeNonEmpty(Value& base, const Value& other) {
  for (const Field& field : other.fields()) mergeNonEmpty(base.at(field.name), field.value);
  if (other && !other.isRecord()) base = other;
}

}  // namespace

void ServerConfigManager::update(const Object* owner, std::function<void(bool)> done,
                                 std::string serverAddress, double idleTimeout) {
  if (serverAddress.empty()) serverAddress = config().configServerAddress;
  const std::string url = "http://" + serverAddress +
                          "/ConfigServer/AppConfig?channel=" + urlEncoded(host().facts.channel) +
                          "&markid=" + urlEncoded(util().getClientMarkId()) + "&subchannel=" +
                          urlEncoded(vqInterface().call("getSubChannelInfo").toText());
  networkHelper().get(
      url, owner,
      [this, serverAddress, done = std::move(done)](const std::optional<std::string>& body) {
        const bool isFetched = body && applyReply(*body);
        if (!isFetched) logWarn("%s gave no start-up configuration", serverAddress.c_str());
        if (done) done(isFetched);
      },
      NetworkHelper::ErrorTip::Show, idleTimeout);
}

bool ServerConfigManager::applyReply(std::string_view reply) {
  Value newConfig = parseJson(reply, "the start-up configuration");
  if (newConfig.isNull()) return false;
  const std::pair<const char*, bool> requiredFields[] = {
      {"bin.popup", newConfig["bin"]["popup"].isRecord()},
      {"hall", newConfig["hall"].isRecord()},
      {"game_server_ip", newConfig.has("game_server_ip")},
      {"game_server_port", newConfig.has("game_server_port")}};
  for (const auto& [name, isPresent] : requiredFields)
    if (!isPresent) logError("the start-up configuration has no field %s", name);
  if (!isComplete(newConfig)) return false;
  for (const char* name : kKeptFields)
    if (!newConfig[name]) newConfig.set(name, startupConfig_[name]);
  startupConfig_ = std::move(newConfig);
  applySecondConfig();
  return true;
}

// If this build is newer than the released version, as during the review by a store, it uses the
// servers in the field "second".
void ServerConfigManager::applySecondConfig() {
  const Value secondConfig = startupConfig_["second"];
  if (!secondConfig.has("game_server_ip")) return;
  if (host().facts.platform == "ios") {
    const int64_t releasedVersion = startupConfig_["ios_verify_version"].toInt(INT64_MAX);
    if (vqInterface().call("getSysBuildVersion").toInt() <= releasedVersion) return;
    for (const char* name : kReplacedFields)
      mergeNonEmpty(startupConfig_.at(name), secondConfig[name]);
    if (secondConfig["config_list"]) startupConfig_.set("config_list", secondConfig["config_list"]);
  } else {
    const std::string releasedVersion = packageConfig()["secondVersion"].toText();
    const Version packageVersion = Version::parse(host().facts.packageVersion);
    if (releasedVersion.empty() || packageVersion <= Version::parse(releasedVersion) ||
        !isComplete(secondConfig))
      return;
    for (const char* name : kReplacedFields) startupConfig_.set(name, secondConfig[name]);
  }
}

Value ServerConfigManager::getGameServer() const {
  return {{"ip", startupConfig_["game_server_ip"]}, {"port", startupConfig_["game_server_port"]}};
}

std::string ServerConfigManager::getServerHallDownloadUrl() const {
  const std::string url =
      startupConfig_["hall"][host().facts.platform == "ios" ? "where_ios" : "where"].toText();
  return url.empty() || url.ends_with('/') ? url : url + "/";
}

std::string ServerConfigManager::getJsonUrl(std::string_view name) const {
  return text("config_url") + std::string(name) + "_config.json";
}

Version ServerConfigManager::getJsonVer(std::string_view name) const {
  return Version::parse(startupConfig_["config_list"][std::string(name) + "_config"].toText());
}

bool ServerConfigManager::isTrue(const Value& value) {
  return value.kind() == Value::Kind::Bool ? value.toBool()
                                           : value.isText() && value.toText() == "true";
}
