#include "module/sdk/network/NetworkHelper.h"

#include "engine/core/Log.h"
#include "engine/core/Scheduler.h"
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

// Returns null if the table doesn't contain its list.
Value usable(Value copy, const std::string& name) {
  return copy[name + "List"].isList() ? copy : Value();
}

Version versionOf(const Value& copy) { return Version::parse(copy["version"].toText()); }

// Checks a name from the server before it is used as a file name here. It must not contain a path.
bool isPictureName(const std::string& name) {
  const std::string plain = lower(name);
  const bool isKnown =
      plain.ends_with(".png") || plain.ends_with(".jpg") || plain.ends_with(".jpeg");
  return isKnown && name[0] != '.' && name.find_first_of("/\\:") == name.npos;
}

// A request that saves a copy of a table or of an advert's picture. These files aren't signed, so
// an attacker in the player's network may have replaced them. Therefore they are downloaded again
// after each start. The copy is used only if that fails.
HttpRequest renewal(const std::string& url, const std::string& copy) {
  return {.url = url, .proxy = util().wapProxy(), .saveTo = copy};
}

// Limits for the pictures of adverts, so that a faked list can't fill the disk: their number per
// start of the program, and the size of each in bytes.
constexpr size_t kMostPictures = 300, kLongestPicture = 2 << 20;

struct Pictures {
  std::map<std::string, bool> requested;  // requested since the start; true if it has arrived
};

}  // namespace

void NetworkHelper::get(const std::string& url, const Object* owner, Body done, Tip tip,
                        double patience) {
  attempt({.url = url, .proxy = util().wapProxy(), .idleTimeout = patience}, kAttempts, owner,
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
    const bool arrived = reply.errorText.empty() && reply.status == 200;
    const std::string address = split(request.url, "?")[0];  // the rest may contain personal data
    if (!arrived) logWarn("no usable answer from %s: %s", address.c_str(), reply.reason().c_str());
    const bool isGone = reply.status / 100 == 4;  // then the copy is deleted, too
    if (isGone && !request.saveTo.empty()) files().remove(request.saveTo);
    if (!reply.errorText.empty() && reply.error != HttpReply::kNotSaved && attemptsLeft > 1) {
      HttpRequest again = request;
      again.idleTimeout *= 1.5;  // a busy server needs more time, not more requests
      return attempt(again, attemptsLeft - 1, owner, done, tip);
    }
    if (!arrived && reply.errorText.empty() && tip == Tip::Show) newTip("网络连接异常");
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
  const Version builtIn = versionOf(packed), offered = serverConfig().getJsonVer(name),
                kept = versionOf(files().readJson(copy));
  if (kept <= builtIn || kept > offered) files().remove(copy);  // outdated or withdrawn
  if (offered <= builtIn) {
    lists_[name] = packed[name + "List"];
    renewed();
    return done(!packed.isNull());
  }
  const auto use = [=, this] {
    const Value table = usable(files().readJson(copy), name);
    lists_[name] = table[name + "List"];
    renewed();
    return bool(table);
  };
  // If there is no answer after 3 s, the copy is used until it arrives.
  const TimerId slow = scheduler().after(this, 3, use);
  // The table is also saved if the owner was deleted, since the lobby may open before it arrives.
  const auto answered = [=, life = AliveCheck(owner)](const auto&) {
    scheduler().cancel(slow);
    const bool isUsable = use();
    if (life.alive()) done(isUsable);
  };
  attempt(renewal(serverConfig().getJsonUrl(name), copy), kAttempts, this, answered, Tip::None);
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
    logError("the picture of an advert must be a PNG or JPG file, named without a path");
    return done("");
  }
  const std::string place = serverConfig().text("active_ad_url"), copy = "data/adverts/" + name;
  auto& requested = service<Pictures>().requested;
  const bool isTooMany = requested.size() >= kMostPictures && !requested.contains(name);
  if (place.empty() || isTooMany) return done("");
  if (requested[name]) return done(copy);
  const auto show = [=](const std::optional<std::string>& fresh) {
    if (fresh) service<Pictures>().requested[name] = true;
    done(files().exists(copy) ? copy : "");
  };
  HttpRequest request = renewal(place + name, copy);
  request.longestBody = kLongestPicture;
  attempt(request, kAttempts, owner, show, Tip::None);
}
