/*
 * Holds the set of features that show a red dot, and signals changes by key. The start set comes
 * from the features table and the dates saved in the settings. After that, updateRedState()
 * switches dots on and off, and markSeen() hides reminders.
 */
#include "module/hall2/script/data/RedManager.h"

#include "engine/file/Files.h"
#include "engine/file/UserDefault.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

std::string lastSeenSetting(std::string_view key) { return "red" + std::string(key); }
std::string today() { return VQTimeUtil::getCurrentServerDateString(); }

}  // namespace

RedManager::RedManager() : features_(files().readJson("public/res/features.json")) {
  for (const auto& [key, row] : features_.fields())
    if (row["lit"].toBool() || (row["until"] == "day" && isUnseenToday(key)))
      keysWithDot_.emplace(key);
}

void RedManager::updateRedState(std::string_view key, bool on) {
  // Without a change there is no signal, so callers may repeat the same state freely.
  if (on == keysWithDot_.contains(key)) return;
  if (on)
    keysWithDot_.emplace(key);
  else
    keysWithDot_.erase(keysWithDot_.find(key));
  changed(key);
}

bool RedManager::isUnseenToday(std::string_view key) const {
  return userDefault().getString(lastSeenSetting(key)) != today();
}

void RedManager::markSeen(std::string_view key) {
  const std::string hiddenUntil = featureRow(key)["until"].toText();
  if (hiddenUntil.empty()) return;
  // Only the first tap of a run hides the dot. One that is switched on later stays, and the same
  // holds for "day" within a day.
  if (hiddenUntil == "run" && !keysSeenThisRun_.emplace(key).second) return;
  if (hiddenUntil == "day") {
    if (!isUnseenToday(key)) return;
    userDefault().set(lastSeenSetting(key), today());
  }
  keysWithDot_.erase(std::string(key));
  changed(key);  // always, as a button may have another reason for its dot
}
