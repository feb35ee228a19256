#include "module/sdk/util/VQInterface.h"

#include <filesystem>

#include "engine/codec/Digest.h"
#include "engine/core/Errors.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/file/Json.h"
#include "engine/scene/Director.h"
#include "module/config/config.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/Validate.h"
#include "module/sdk/network/NetworkHelper.h"
#include "module/sdk/network/ServerConfigManager.h"
#include "module/sdk/util/HostCall.h"
#include "module/sdk/util/Util.h"

namespace {

constexpr const char* kUnsupportedText = "暂不支持此平台";

Host::Callback onlyIfShared(VQInterface::Shared shared) {
  return [shared = std::move(shared)](const Value& result) {
    if (shared && result.toText() == "OK") shared();
  };
}

// Removes a comma after the last field or item, which some services send although JSON forbids it.
std::string withoutSpareCommas(const std::string& json) {
  std::string cleaned;
  for (const char c : json) {
    const size_t previous =
        c == '}' || c == ']' ? cleaned.find_last_not_of(" \t\r\n") : cleaned.npos;
    if (previous != cleaned.npos && cleaned[previous] == ',') cleaned.resize(previous);
    cleaned += c;
  }
  return cleaned;
}

}  // namespace

VQInterface::VQInterface()
    : operations_(files().readJson("sdk/res/operations.json")),
      stores_(files().readJson("sdk/res/stores.json")) {
  // By default, the game server uses the same name for a store as the table.
  const Value stores = stores_;  // a copy, since the loop changes stores_
  for (const Field& store : stores.fields()) {
    Value& row = stores_.at(store.name);
    if (!row.has("label")) row.set("label", store.name);
    if (!row.has("offeredAs")) row.set("offeredAs", row["label"]);
  }
}

std::optional<Value> VQInterface::tryCall(std::string_view operation, const Value& arguments,
                                          const Object* owner, const Host::Callback& callback) {
  const Value& row = operations_[operation];
  if (row.isNull())
    throw ProgramError("sdk/res/operations.json has no operation " + std::string(operation));
  if (const auto cached = cachedAnswers_.find(operation); cached != cachedAnswers_.end())
    return cached->second;

  const Value& entry = row[host().facts.platform];
  std::optional<Value> answer;
  if (entry.isList()) answer = entry[0];
  if (entry.isRecord())
    answer = util().generatedId(entry.fields()[0].name, entry.fields()[0].value.toText());
  if (entry.isText() && isOffered(row))
    answer = callHost(entry.toText(), arguments, owner, callback);
  const bool hasText = answer && !answer->toText().empty();
  if (row["filled"] && !hasText) return {};
  if (row["once"] && hasText) cachedAnswers_.emplace(operation, *answer);
  return answer;
}

bool VQInterface::isOffered(const Value& row) {
  const std::string& platform = host().facts.platform;
  if (platform == "android" && row.has("version"))
    return call("getVersion").toInt() >= row["version"].toInt();
  return platform != "ios" || !row.has("can") || util().supportFunction(row["can"].toText());
}

Value VQInterface::call(std::string_view operation, const Value& arguments, const Object* owner,
                        const Host::Callback& callback) {
  if (auto answer = tryCall(operation, arguments, owner, callback)) return *answer;
  const Value& fallback = operations_[operation]["else"];
  const std::string text = fallback.toText();
  return text.starts_with("~/") ? files().writablePath() + text.substr(2) : fallback;
}

void VQInterface::exitApp() {
  if (!tryCall("exitApp") && host().facts.platform != "ios") director().quit();
}

bool VQInterface::copyToClipboard(const std::string& text, const std::string& tip) {
  const bool isCopied = tryCall("copyToClipboard", {{"text", text}, {"tip", tip}}).has_value();
  if (isCopied && host().facts.platform == "windows") newTip(tip);  // phones show it themselves
  return isCopied;
}

void VQInterface::savePicture(const std::string& picture, const std::string& name) {
  const std::string source = files().find(picture);
  if (host().facts.platform != "android") {  // an iOS host shows itself that it was saved
    if (!tryCall("saveCodeToPhones", {{"path", source}})) newTip(kUnsupportedText);
    return;
  }
  const std::string target = call("getDcimPath").toText() + "/Camera/" + name;
  std::error_code error;
  if (!std::filesystem::copy_file(source, target, std::filesystem::copy_options::overwrite_existing,
                                  error))
    return newTip("保存图片失败");
  call("exec", {{"path", target}});
  call("updateDcimFile2", {{"path", target}});
  newTip("保存图片成功，请使用扫一扫添加好友！");
}

void VQInterface::ApplyVideoAdv(const Object* owner, std::function<void()> onReward) {
  const auto watched = [onReward = std::move(onReward)](const Value& earned) {
    if (earned.toBool(true)) return onReward();  // some hosts call this without a value
    newTip("请求失败，请稍后重试");
  };
  if (!tryCall("ApplyVideoAdv", {}, owner, watched)) newTip(kUnsupportedText);
}

// --- Sharing ---

void VQInterface::shareText(const std::string& target, const std::string& text, const Object* owner,
                            Shared shared) {
  if (!tryCall("shareText", {{"target", target}, {"text", text}}, owner,
               onlyIfShared(std::move(shared))))
    newTip(kUnsupportedText);
}

void VQInterface::shareImage(const std::string& target, const std::string& image,
                             const Object* owner, Shared shared) {
  const std::string path = files().find(image);
  if (path.empty()) return newTip("找不到要分享的图片", 0.5);
  if (!tryCall("shareImage", {{"target", target}, {"image", path}, {"inner", true}}, owner,
               onlyIfShared(std::move(shared))))
    newTip(kUnsupportedText);
}

void VQInterface::shareWeb(const std::string& target, const std::string& link,
                           const std::string& title, const std::string& text,
                           const std::string& image, const Object* owner, Shared shared) {
  const std::string path = files().find(image);
  if (path.empty() && !image.empty()) return newTip("加载图片失败", 0.5);
  const Value page{
      {"target", target}, {"link", link}, {"title", title}, {"text", text}, {"image", path}};
  if (!tryCall("shareWeb", page, owner, onlyIfShared(std::move(shared)))) newTip(kUnsupportedText);
}

// --- The code that verifies a mobile number ---

void VQInterface::getMobileCode(const std::string& number, const Object* owner,
                                std::function<void(const Value&)> answered) {
  const std::string mobile(trim(number)), serviceUrl = serverConfig().text("sms_code_url");
  if (!isMobileNumber(mobile) || serviceUrl.empty()) return answered({});
  const Value& services = config().services;
  const std::string tag = services["SMS_TAGS"][host().facts.appTitle].toText("SMS_DEFAULT");
  const std::string signature =
      md5(services["SMS_KEY"].toText() + "codeTag=" + tag + "&mobile=" + mobile);
  networkHelper().post(
      serviceUrl + "?mobile=" + mobile + "&codeTag=" + urlEncoded(tag) + "&sign=" + signature, "",
      owner, [answered = std::move(answered)](const std::optional<std::string>& body) {
        if (!body || body->empty()) return answered({});
        answered(parseJson(withoutSpareCommas(*body), "the answer of the SMS service"));
      });
}
