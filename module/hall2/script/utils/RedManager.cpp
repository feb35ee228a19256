#include "module/hall2/script/utils/RedManager.h"

#include "engine/file/Files.h"
#include "engine/file/UserDefault.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

std::string dayKey(std::string_view key) { return "red" + std::string(key); }
std::string today() { return VQTimeUtil::getCurrentServerDateString(); }

}  // namespace

RedManager::RedManager() : features_(files().readJson("public/res/features.json")) {
  for (const auto& [key, row] : features_.fields())
    if (row["lit"].toBool() || (row["until"] == "day" && isNewToday(key))) litKeys_.emplace(key);
}

void RedManager::updateRedState(std::string_view key, bool on) {
  if (on == litKeys_.contains(key)) return;
  if (on)
    litKeys_.emplace(key);
  else
    litKeys_.erase(litKeys_.find(key));
  changed(key);
}

bool RedManager::isNewToday(std::string_view key) const {
  return userDefault().getString(dayKey(key)) != today();
}

void RedManager::markSeen(std::string_view key) {
  const std::string until = feature(key)["until"].toText();
  if (until.empty()) return;
  if (until == "run" && !seenKeys_.emplace(key).second) return;
  if (until == "day") {
    if (!isNewToday(key)) return;
    userDefault().set(dayKey(key), today());
  }
  litKeys_.erase(std::string(key));
  changed(key);  // always, as a button may have another reason for its dot
}
