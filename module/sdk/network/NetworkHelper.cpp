#include "module/sdk/network/NetworkHelper.h"

#include "engine/codec/Digest.h"
#include "engine/core/Log.h"
#include "engine/core/Scheduler.h"
#include "engine/core/Text.h"
#include "engine/draw/Picture.h"
#include "engine/file/Files.h"
#include "engine/file/Json.h"
#include "host/Host.h"
#include "module/Service.h"
#include "module/config/config.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/Validate.h"
#include "module/sdk/network/ServerConfigManager.h"
#include "module/sdk/util/Util.h"

namespace {

constexpr int kMaxAttempts = 3;

std::string tableFileName(std::string_view name) { return std::string(name) + "_config.json"; }

// Returns null if the table doesn't contain its list.
Value tableOrNull(Value table, const std::string& name) {
  return table[name + "List"].isList() ? table : Value();
}

Version versionOf(const Value& table) { return Version::parse(table["version"].toText()); }

// Checks a name from the server before it is used as a file name here. It must not contain a path.
bool isPictureName(const std::string& name) {
  const std::string lowerName = lower(name);
  const bool isPicture =
      lowerName.ends_with(".png") || lowerName.ends_with(".jpg") || lowerName.ends_with(".jpeg");
  return isPicture && name[0] != '.' && name.find_first_of("/\\:") == name.npos;
}

// A request that saves a copy of a table or of an advert's picture. These files aren't signed, so
// an attacker in the player's network may have replaced them. Therefore they are downloaded again
// after each start. The copy is used only if that fails.
HttpRequest downloadRequest(const std::string& url, const std::string& path) {
  return {.url = url, .proxy = util().wapProxy(), .savePath = path};
}

// Limits for the pictures of adverts, so that a faked list can't fill the disk: their number per
// start of the program, and the size of each in bytes.
constexpr size_t kMaxPictures = 300, kMaxPictureBytes = 2 << 20;

struct AdvertPictures {
  // By name: those requested since the start. True if the server has replied.
  std::map<std::string, bool> requestedPictures;
};

// Removes a comma after the last field or item, which some services send although JSON forbids it.
std::string withoutSpareCommas(const std::string& json) {
  std::string cleanedJson;
  for (const char character : json) {
    const size_t previousIndex = character == '}' || character == ']'
                                     ? cleanedJson.find_last_not_of(" \t\r\n")
                                     : cleanedJson.npos;
    if (previousIndex != cleanedJson.npos && cleanedJson[previousIndex] == ',')
      cleanedJson.resize(previousIndex);
    cleanedJson += character;
  }
  return cleanedJson;
}

}  // namespace

void NetworkHelper::get(const std::string& url, const Object* owner, BodyCallback done,
                        ErrorTip errorTip, double idleTimeout) {
  sendRequest({.url = url, .proxy = util().wapProxy(), .idleTimeout = idleTimeout}, kMaxAttempts,
              owner, std::move(done), errorTip);
}

void NetworkHelper::post(const std::string& url, const std::string& body, const Object* owner,
                         BodyCallback done) {
  sendRequest({.url = url, .method = HttpMethod::Post, .body = body, .proxy = util().wapProxy()},
              kMaxAttempts, owner, std::move(done), ErrorTip::None);
}

void NetworkHelper::sendRequest(const HttpRequest& request, int attemptsLeft, const Object* owner,
                                BodyCallback done, ErrorTip errorTip) {
  http().send(request, owner, [=, this](const HttpReply& reply) {
    const bool isSuccessful = reply.errorText.empty() && reply.status == 200;
    const std::string baseUrl = split(request.url, "?")[0];  // the rest may contain personal data
    if (!isSuccessful)
      logWarn("no usable answer from %s: %s", baseUrl.c_str(), reply.failureReason().c_str());
    const bool isGone = reply.status / 100 == 4;  // then the copy is deleted, too
    if (isGone && !request.savePath.empty()) files().remove(request.savePath);
    if (!reply.errorText.empty() && reply.errorCode != HttpReply::kNotSavedError &&
        attemptsLeft > 1) {
      HttpRequest retryRequest = request;
      retryRequest.idleTimeout *= 1.5;  // a busy server needs more time, not more requests
      return sendRequest(retryRequest, attemptsLeft - 1, owner, done, errorTip);
    }
    if (!isSuccessful && reply.errorText.empty() && errorTip == ErrorTip::Show)
      newTip("网络连接异常");
    if (done) done(isSuccessful ? std::optional(std::string(trim(reply.body))) : std::nullopt);
  });
}

const std::vector<std::string>& NetworkHelper::replaceableTableNames() {
  static const std::vector<std::string> names{"vip",  "expression", "game_task", "hall_tasks",
                                              "item", "GameSign",   "GameShop",  "GameVip"};
  return names;
}

void NetworkHelper::getJsonConf(const std::string& name, const Object* owner,
                                std::function<void(bool)> done) {
  const std::string copyPath = "data/" + tableFileName(name);
  const Value packagedTable =
      tableOrNull(files().readJson("hall2/res/json/" + tableFileName(name)), name);
  const Version packagedVersion = versionOf(packagedTable),
                offeredVersion = serverConfig().getJsonVer(name),
                savedVersion = versionOf(files().readJson(copyPath));
  if (savedVersion <= packagedVersion || savedVersion > offeredVersion)
    files().remove(copyPath);  // outdated or withdrawn
  if (offeredVersion <= packagedVersion) {
    tableRows_[name] = packagedTable[name + "List"];
    onTableLoaded();
    return done(!packagedTable.isNull());
  }
  const auto loadSavedTable = [=, this] {
    const Value table = tableOrNull(files().readJson(copyPath), name);
    tableRows_[name] = table[name + "List"];
    onTableLoaded();
    return bool(table);
  };
  // If there is no answer after 3 s, the copy is used until it arrives.
  const TimerId useCopyTimer = scheduler().after(this, 3, loadSavedTable);
  // The table is also saved if the owner was deleted, since the lobby may open before it arrives.
  const auto handleReply = [=, ownerCheck = AliveCheck(owner)](const auto&) {
    scheduler().cancel(useCopyTimer);
    const bool isUsable = loadSavedTable();
    if (ownerCheck.isAlive()) done(isUsable);
  };
  sendRequest(downloadRequest(serverConfig().getJsonUrl(name), copyPath), kMaxAttempts, this,
              handleReply, ErrorTip::None);
}

const Value& NetworkHelper::tableRows(std::string_view name) const {
  static const Value none;
  const auto found = tableRows_.find(name);
  return found == tableRows_.end() ? none : found->second;
}

void NetworkHelper::getAdConf(const Object* owner, std::function<void(const Value&)> done) {
  if (serverConfig().text("config_url").empty()) return done(adverts_);
  get(serverConfig().getAdJsonUrl(), owner, [this, done](const std::optional<std::string>& body) {
    const Value newAdverts = body ? parseJson(*body, "the advert list") : Value();
    if (newAdverts.isRecord()) adverts_ = newAdverts;
    done(adverts_);
  });
}

void NetworkHelper::getAdImage(const std::string& name, const Object* owner,
                               std::function<void(const std::string&)> done) {
  if (!isPictureName(name)) {
    logError("the picture of an advert must be a PNG or JPG file, named without a path");
    return done("");
  }
  const std::string folderUrl = serverConfig().text("active_ad_url"),
                    copyPath = "data/adverts/" + name;
  auto& requestedPictures = service<AdvertPictures>().requestedPictures;
  const bool isLimitReached =
      requestedPictures.size() >= kMaxPictures && !requestedPictures.contains(name);
  if (folderUrl.empty() || isLimitReached) return done("");
  const auto savedPath = [copyPath] { return files().exists(copyPath) ? copyPath : ""; };
  if (requestedPictures[name]) return done(savedPath());
  const auto finish = [=](const std::optional<std::string>& body) {
    // Instead of an error, some servers send a web page for a missing file.
    if (files().exists(copyPath) && pictures().get(copyPath)->isPlaceholder)
      files().remove(copyPath);
    if (body) service<AdvertPictures>().requestedPictures[name] = true;
    done(savedPath());
  };
  HttpRequest request = downloadRequest(folderUrl + name, copyPath);
  request.maxBodyBytes = kMaxPictureBytes;
  sendRequest(request, kMaxAttempts, owner, finish, ErrorTip::None);
}

void NetworkHelper::getMobileCode(const std::string& mobileNumber, const Object* owner,
                                  std::function<void(const Value&)> done) {
  const std::string trimmedNumber(trim(mobileNumber)),
      serviceUrl = serverConfig().text("sms_code_url");
  if (serviceUrl.empty()) logWarn("no SMS code, since the configuration has no sms_code_url");
  if (!isMobileNumber(trimmedNumber) || serviceUrl.empty()) return done({});
  const Value& services = config().externalServices;
  const std::string codeTag = services["SMS_TAGS"][host().facts.appTitle].toText("SMS_DEFAULT");
  const std::string signature =
      md5(services["SMS_KEY"].toText() + "codeTag=" + codeTag + "&mobile=" + trimmedNumber);
  post(serviceUrl + "?mobile=" + trimmedNumber + "&codeTag=" + urlEncoded(codeTag) +
           "&sign=" + signature,
       "", owner, [done = std::move(done)](const std::optional<std::string>& body) {
         if (!body || body->empty()) return done({});
         done(parseJson(withoutSpareCommas(*body), "the answer of the SMS service"));
       });
}
