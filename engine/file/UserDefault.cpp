/*
 * Keeps all settings in memory as one record and writes the whole record at once. Changes only set
 * a flag, so many of them cost a single write when flush() runs. After a failed write the flag
 * stays set, and flush() waits for the retry delay before it writes again.
 */
#include "engine/file/UserDefault.h"

#include "engine/core/Clock.h"
#include "engine/file/Files.h"

namespace {
constexpr const char* kFileName = "UserDefault.json";
constexpr double kRetryDelay = 5;  // seconds until the next attempt
}  // namespace

UserDefault::UserDefault() : values_(files().readJson(kFileName)) {
  // A missing or invalid file gives null, which is replaced by an empty record.
  if (!values_.isRecord()) values_ = Value::record();
}

UserDefault::~UserDefault() {
  // Cancels a running retry delay, which would otherwise make this last flush() skip the write.
  nextSaveAt_ = 0;
  flush();
}

std::string UserDefault::getString(std::string_view key, std::string_view fallback) const {
  return values_[key].toText(fallback);
}

int64_t UserDefault::getInteger(std::string_view key, int64_t fallback) const {
  return values_[key].toInt(fallback);
}

double UserDefault::getDouble(std::string_view key, double fallback) const {
  return values_[key].toDouble(fallback);
}

bool UserDefault::getBool(std::string_view key, bool fallback) const {
  return values_[key].toBool(fallback);
}

void UserDefault::set(std::string_view key, Value value) {
  // Setting an equal value is no change and causes no write.
  if (values_.has(key) && values_[key] == value) return;
  values_.set(key, std::move(value));
  hasChanges_ = true;
}

void UserDefault::remove(std::string_view key) {
  hasChanges_ = hasChanges_ || values_.has(key);
  values_.erase(key);
}

bool UserDefault::flush() {
  if (!hasChanges_ || steadySeconds() < nextSaveAt_) return !hasChanges_;
  hasChanges_ = !files().writeJson(kFileName, values_);
  if (hasChanges_) nextSaveAt_ = steadySeconds() + kRetryDelay;
  return !hasChanges_;
}
