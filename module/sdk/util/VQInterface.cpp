/*
 * Runs operations as a table describes them for each platform. call() relies on tryCall(), which
 * looks up the row, then a remembered answer, then the entry of the current platform, and passes
 * text entries to callHost(). If there is no answer, call() takes the row's "else" value.
 * isSupported() decides whether a text entry may run, and can itself use call(). The methods for
 * the clipboard, pictures, videos and sharing are built on these two and add the toasts.
 */
#include "module/sdk/util/VQInterface.h"

#include <filesystem>

#include "engine/core/Errors.h"
#include "engine/file/Files.h"
#include "engine/scene/Director.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/util/HostCall.h"
#include "module/sdk/util/Util.h"

namespace {

constexpr const char* kUnsupportedText = "暂不支持此平台";

// Wraps the listener so that any answer other than "OK" is ignored. The listener may be empty.
Host::Callback onlyIfShared(VQInterface::SharedCallback onShared) {
  return [onShared = std::move(onShared)](const Value& result) {
    if (onShared && result.toText() == "OK") onShared();
  };
}

}  // namespace

VQInterface::VQInterface()
    : operations_(files().readJson("sdk/res/operations.json")),
      stores_(files().readJson("sdk/res/stores.json")) {
  // By default, the game server uses the same name for a store as the table.
  const Value stores = stores_;  // a copy, since the loop changes stores_
  // A row without both fields gets its own name twice. If it has only a label, offeredAs takes
  // over that label, so the label has to be filled in first.
  for (const Field& store : stores.fields()) {
    Value& storeRow = stores_.at(store.name);
    if (!storeRow.has("label")) storeRow.set("label", store.name);
    if (!storeRow.has("offeredAs")) storeRow.set("offeredAs", storeRow["label"]);
  }
}

// The type of the platform's entry decides: a list holds a fixed answer, a record asks for a
// generated id, and a text is a call of the host. With any other entry there is no answer. An
// operation that isn't in the table at all is a mistake in the program and throws.
std::optional<Value> VQInterface::tryCall(std::string_view operation, const Value& arguments,
                                          const Object* owner, const Host::Callback& callback) {
  const Value& operationRow = operations_[operation];
  if (operationRow.isNull())
    throw ProgramError("sdk/res/operations.json has no operation " + std::string(operation));
  // The key is the operation alone. "once" therefore suits only operations whose answer doesn't
  // depend on the arguments.
  if (const auto cached = cachedAnswers_.find(operation); cached != cachedAnswers_.end())
    return cached->second;

  const Value& platformEntry = operationRow[host().facts.platform];
  std::optional<Value> answer;
  if (platformEntry.isList()) answer = platformEntry[0];
  // Only the first field counts: its name is the key under which the id is saved, its value the
  // pattern.
  if (platformEntry.isRecord())
    answer = util().generatedId(platformEntry.fields()[0].name,
                                platformEntry.fields()[0].value.toText());
  if (platformEntry.isText() && isSupported(operationRow))
    answer = callHost(platformEntry.toText(), arguments, owner, callback);
  const bool hasText = answer && !answer->toText().empty();
  // With "filled", an empty text counts as no answer, so that call() uses the "else" value.
  if (operationRow["filled"] && !hasText) return {};
  // An empty answer isn't remembered; the host is asked again next time.
  if (operationRow["once"] && hasText) cachedAnswers_.emplace(operation, *answer);
  return answer;
}

bool VQInterface::isSupported(const Value& operationRow) {
  const std::string& platform = host().facts.platform;
  // This calls the table again for getVersion. The row of getVersion must not have a "version"
  // itself, or an Android call would never end.
  if (platform == "android" && operationRow.has("version"))
    return call("getVersion").toInt() >= operationRow["version"].toInt();
  // "can" is checked only on iOS, where it names the ability to ask the host for. Rows without a
  // condition are supported.
  return platform != "ios" || !operationRow.has("can") ||
         util().supportFunction(operationRow["can"].toText());
}

Value VQInterface::call(std::string_view operation, const Value& arguments, const Object* owner,
                        const Host::Callback& callback) {
  if (auto answer = tryCall(operation, arguments, owner, callback)) return *answer;
  const Value& fallback = operations_[operation]["else"];
  const std::string text = fallback.toText();
  // The rest of a text such as "~/photo.png" is appended directly to the writable folder.
  return text.starts_with("~/") ? files().writableFolder() + text.substr(2) : fallback;
}

void VQInterface::exitApp() {
  // If an iOS host doesn't support this, nothing happens.
  if (!tryCall("exitApp") && host().facts.platform != "ios") director().quit();
}

bool VQInterface::copyToClipboard(const std::string& text, const std::string& tip) {
  // An answer with any value counts as copied; only a missing one is a failure.
  const bool isCopied = tryCall("copyToClipboard", {{"text", text}, {"tip", tip}}).has_value();
  if (isCopied && host().facts.platform != "android") newTip(tip);  // Android shows it itself
  return isCopied;
}

void VQInterface::savePicture(const std::string& picture, const std::string& fileName) {
  const std::string sourcePath = files().find(picture);
  if (host().facts.platform != "android") {  // an iOS host shows itself that it was saved
    if (!tryCall("saveCodeToPhones", {{"path", sourcePath}})) newTip(kUnsupportedText);
    return;
  }
  const std::string targetPath = call("getDcimPath").toText() + "/Camera/" + fileName;
  std::error_code error;
  // An existing picture with the same name is replaced. The host hears of the new file only after
  // the copy has succeeded.
  if (!std::filesystem::copy_file(sourcePath, targetPath,
                                  std::filesystem::copy_options::overwrite_existing, error))
    return newTip("保存图片失败");
  call("exec", {{"path", targetPath}});
  call("updateDcimFile2", {{"path", targetPath}});
  newTip("保存图片成功，请使用扫一扫添加好友！");
}

void VQInterface::ApplyVideoAdv(const Object* owner, std::function<void()> onReward) {
  const auto onVideoEnd = [onReward = std::move(onReward)](const Value& isRewardEarned) {
    if (isRewardEarned.toBool(true)) return onReward();  // some hosts call this without a value
    newTip("请求失败，请稍后重试");
  };
  // Without an answer the callback isn't used, so the player sees this toast and gets no reward.
  if (!tryCall("ApplyVideoAdv", {}, owner, onVideoEnd)) newTip(kUnsupportedText);
}

// --- Sharing ---

void VQInterface::shareText(const std::string& target, const std::string& text, const Object* owner,
                            SharedCallback onShared) {
  if (!tryCall("shareText", {{"target", target}, {"text", text}}, owner,
               onlyIfShared(std::move(onShared))))
    newTip(kUnsupportedText);
}

void VQInterface::shareImage(const std::string& target, const std::string& image,
                             const Object* owner, SharedCallback onShared) {
  // The host gets the path that was found, not the name within the package.
  const std::string path = files().find(image);
  if (path.empty()) return newTip("找不到要分享的图片", 0.5);
  if (!tryCall("shareImage", {{"target", target}, {"image", path}, {"inner", true}}, owner,
               onlyIfShared(std::move(onShared))))
    newTip(kUnsupportedText);
}

void VQInterface::shareWeb(const std::string& target, const std::string& link,
                           const std::string& title, const std::string& text,
                           const std::string& image, const Object* owner, SharedCallback onShared) {
  const std::string path = files().find(image);
  // The picture is optional here: an empty name passes, and only a named picture that can't be
  // found stops the sharing.
  if (path.empty() && !image.empty()) return newTip("加载图片失败", 0.5);
  const Value page{
      {"target", target}, {"link", link}, {"title", title}, {"text", text}, {"image", path}};
  if (!tryCall("shareWeb", page, owner, onlyIfShared(std::move(onShared))))
    newTip(kUnsupportedText);
}
