#include "module/sdk/network/NetworkHelper.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/file/Json.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/network/ServerConfigManager.h"
#include "module/sdk/util/Util.h"

namespace {

constexpr int kAttempts = 3;

std::string fileName(std::string_view name) { return std::string(name) + "_config.json"; }

// A copy that lacks its list is as good as none.
Value usable(Value copy, const std::string& name) {
  return copy[name + "List"].isList() ? copy : Value();
}

Version versionOf(const Value& copy) { return Version::parse(copy["version"].toText()); }

// Names of pictures come from outside and become names of files here.
bool isPlainFileName(std::string_view name) {
  return !name.empty() && name.find_first_of("/\\:") == std::string_view::npos && name[0] != '.';
}

}  // namespace

void NetworkHelper::get(const std::string& url, const Object* owner, Body done, Tip tip,
                        double patience) {
  attempt({.url = url, .proxy = util().wapProxy(), .silence = patience}, kAttempts, owner,
          std::move(done), tip);
}

void NetworkHelper::post(const std::string& url, const std::string& body, const Object* owner,
                         Body done) {
  attempt({.url = url, .method = HttpMethod::Post, .body = body, .proxy = util().wapProxy()},
          kAttempts, owner, std::move(done), Tip::None);
}

void NetworkHelper::attempt(const HttpRequest& request, int attemptsLeft, const Object* owner,
                            Body done, Tip tip) {
  http().send(request, owner, [=, this](const HttpReply& reply) {
    const bool arrived = reply.failed.empty() && reply.status == 200;
    const std::string address = split(request.url, "?")[0];  // what follows may tell who asks
    if (!arrived) logWarn("%s: %s %d", address.c_str(), reply.failed.c_str(), reply.status);
    if (!reply.failed.empty() && attemptsLeft > 1)
      return attempt(request, attemptsLeft - 1, owner, done, tip);
    if (!arrived && reply.failed.empty() && tip == Tip::Show) newTip("网络连接异常");
    if (done) done(arrived ? std::optional(std::string(trim(reply.body))) : std::nullopt);
  });
}

const std::vector<std::string>& NetworkHelper::configNames() {
  static const std::vector<std::string> names{"vip",  "expression", "game_task", "hall_tasks",
                                              "item", "GameSign",   "GameShop",  "GameVip"};
  return names;
}

void NetworkHelper::getJsonConf(const std::string& name, const Object* owner,
                                std::function<void(bool)> done) {
  const std::string cached = "data/" + fileName(name);
  Value best = usable(files().readJson("hall2/res/json/" + fileName(name)), name);
  const Value kept = usable(files().readJson(cached), name);
  if (versionOf(kept) > versionOf(best)) best = kept;
  if (serverConfig().getJsonVer(name) <= versionOf(best)) {
    lists_[name] = best[name + "List"];
    return done(!best.isNull());
  }
  // Kept also when nobody waits any more: the lobby may begin before the last one is here.
  const auto keep = [=, this, life = Watch(owner)](const std::optional<std::string>& body) {
    const Value fresh = body ? usable(parseJson(*body, name), name) : Value();
    if (fresh) {
      files().write(cached, *body);
      lists_[name] = fresh[name + "List"];
    }
    if (life.alive()) done(bool(fresh));
  };
  get(serverConfig().getJsonUrl(name), this, keep);
}

const Value& NetworkHelper::configList(std::string_view name) const {
  static const Value none;
  const auto found = lists_.find(name);
  return found == lists_.end() ? none : found->second;
}

void NetworkHelper::getAdConf(const Object* owner, std::function<void(const Value&)> done) {
  if (serverConfig().text("config_url").empty()) return done(adverts_);
  get(serverConfig().getAdJsonUrl(), owner, [this, done](const std::optional<std::string>& body) {
    const Value fresh = body ? parseJson(*body, "the advert list") : Value();
    if (fresh.isRecord()) adverts_ = fresh;
    done(adverts_);
  });
}

void NetworkHelper::getAdImage(const std::string& name, const Object* owner,
                               std::function<void(const std::string&)> done) {
  if (!isPlainFileName(name)) {
    logError("an advert names a picture that is no plain file name");
    return done("");
  }
  const std::string path = "data/" + name;
  if (files().exists(path)) return done(path);
  attempt(
      {.url = serverConfig().text("active_ad_url") + name,
       .proxy = util().wapProxy(),
       .saveTo = path},
      kAttempts, owner, [path, done](const auto& body) { done(body ? path : ""); }, Tip::None);
}
