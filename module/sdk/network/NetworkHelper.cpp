#include "module/sdk/network/NetworkHelper.h"

#include <set>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/file/Json.h"
#include "module/Service.h"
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

// Names of pictures come from outside and become names of files here, beside others.
bool isPictureName(const std::string& name) {
  const std::string plain = lower(name);
  const bool isKnown =
      plain.ends_with(".png") || plain.ends_with(".jpg") || plain.ends_with(".jpeg");
  return isKnown && name[0] != '.' && name.find_first_of("/\\:") == name.npos;
}

// Nobody signs the tables and the pictures of adverts: whoever sat in between the last time may
// have sent what was kept of them. So they are fetched anew after each start, and the copy stands
// in only where the network fails.
HttpRequest renewal(const std::string& url, const std::string& copy) {
  return {.url = url, .proxy = util().wapProxy(), .saveTo = copy};
}

struct Arrived {  // since the start
  std::set<std::string> pictures;
};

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
    const bool isGone = reply.status / 100 == 4;  // there, and so here
    if (isGone && !request.saveTo.empty()) files().remove(request.saveTo);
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
  const std::string copy = "data/" + fileName(name);
  const Value packed = usable(files().readJson("hall2/res/json/" + fileName(name)), name);
  const Version own = versionOf(packed), offered = serverConfig().getJsonVer(name),
                kept = versionOf(files().readJson(copy));
  if (kept <= own || kept > offered) files().remove(copy);  // it was taken back
  if (offered <= own) {
    lists_[name] = packed[name + "List"];
    renewed();
    return done(!packed.isNull());
  }
  // Kept also when nobody waits any more: the lobby may begin before the last one is here.
  const auto use = [=, this, life = Watch(owner)](const auto&) {
    const Value table = usable(files().readJson(copy), name);
    if (table) {
      lists_[name] = table[name + "List"];
      renewed();
    }
    if (life.alive()) done(bool(table));
  };
  attempt(renewal(serverConfig().getJsonUrl(name), copy), kAttempts, this, use, Tip::None);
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
  if (!isPictureName(name)) {
    logError("an advert names a picture that is no PNG or JPG, or no plain file name");
    return done("");
  }
  const std::string copy = "data/" + name;
  if (service<Arrived>().pictures.contains(name)) return done(copy);
  const auto show = [=](const std::optional<std::string>& fresh) {
    if (fresh) service<Arrived>().pictures.insert(name);
    done(files().exists(copy) ? copy : "");
  };
  attempt(renewal(serverConfig().text("active_ad_url") + name, copy), kAttempts, owner, show,
          Tip::None);
}
