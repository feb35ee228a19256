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
    if (row["lit"].toBool() || (row["until"] == "day" && isNewToday(key))) lit_.emplace(key);
}

void RedManager::updateRedState(std::string_view key, bool on) {
  if (on == lit_.contains(key)) return;
  if (on)
    lit_.emplace(key);
  else
    lit_.erase(lit_.find(key));
  changed(key);
}

bool RedManager::isNewToday(std::string_view key) const {
  return userDefault().getString(dayKey(key)) != today();
}

void RedManager::markSeen(std::string_view key) {
  const std::string until = feature(key)["until"].toText();
  if (until.empty()) return;
  if (until == "run" && !seen_.emplace(key).second) return;
  if (until == "day") {
    if (!isNewToday(key)) return;
    userDefault().set(dayKey(key), today());
  }
  lit_.erase(std::string(key));
  changed(key);  // always, as a button may have another reason for its dot
}
