#include "engine/file/UserDefault.h"

#include "engine/core/Clock.h"
#include "engine/file/Files.h"

namespace {
constexpr const char* kFile = "UserDefault.json";
constexpr double kPause = 5;  // seconds until the next attempt
}  // namespace

UserDefault::UserDefault() : values_(files().readJson(kFile)) {
  if (!values_.isRecord()) values_ = Value::record();
}

UserDefault::~UserDefault() {
  nextTry_ = 0;
  flush();
}

std::string UserDefault::getString(std::string_view key, std::string_view otherwise) const {
  return values_[key].toText(otherwise);
}

int64_t UserDefault::getInteger(std::string_view key, int64_t otherwise) const {
  return values_[key].toInt(otherwise);
}

double UserDefault::getDouble(std::string_view key, double otherwise) const {
  return values_[key].toDouble(otherwise);
}

bool UserDefault::getBool(std::string_view key, bool otherwise) const {
  return values_[key].toBool(otherwise);
}

void UserDefault::set(std::string_view key, Value value) {
  if (values_.has(key) && values_[key] == value) return;
  values_.set(key, std::move(value));
  changed_ = true;
}

void UserDefault::remove(std::string_view key) {
  changed_ = changed_ || values_.has(key);
  values_.erase(key);
}

bool UserDefault::flush() {
  if (!changed_ || steadySeconds() < nextTry_) return !changed_;
  changed_ = !files().writeJson(kFile, values_);
  if (changed_) nextTry_ = steadySeconds() + kPause;
  return !changed_;
}
