/*
 * Keeps wares in a list and all other values in a map by kind, id and account. Arriving values go
 * through onUserInfoChange(), which picks the store and ends the pending request. Until then
 * getUserInfo() returns null for them.
 */
#include "module/game/others/UserInfo.h"

#include <algorithm>

#include "module/game/def/Grow.h"

void UserInfo::setUserData(const Value& record) {
  userId = record["playerId"].toInt(userId);
  nickName = record["nick"].toText(nickName);
  onlineCount = record["online"].toInt(onlineCount);
  reconnectionId = record["reconnectionId"].toInt(reconnectionId);
  if (record.has("gold")) addGrow(Grow::GOLD, record["gold"].toInt());
  const Value &ids = record["growId"], &values = record["growValue"];
  // The two lists belong together by index. With 3 ids and 2 values, only the first two are set.
  for (size_t i = 0; i < std::min(ids.size(), values.size()); ++i)
    addGrow(int(ids[i].toInt()), values[i].toInt());
}

// The requested keys must go too, or a value still pending for the previous player would not be
// requested for the next one.
void UserInfo::reset() {
  userId = onlineCount = reconnectionId = 0;
  nickName.clear();
  values_.clear();
  requestedKeys_.clear();
  wares_.clear();
}

Value UserInfo::getUserInfo(const ValueKey& key) {
  // Wares are never requested: an unknown one counts as 0. Id 0 also gives 0, since addWare()
  // doesn't store it.
  if (key.kind == WARE || !key.id) return getWareCount(key.id);
  const auto found = values_.find(key);
  if (found != values_.end()) return found->second;
  if (requestedKeys_.insert(key).second) requestValue(key);
  return {};
}

void UserInfo::onUserInfoChange(const ValueKey& key, const Value& value, int wareType) {
  if (key.id <= 0) return;
  if (key.kind == WARE) return addWare(key.id, wareType, value.toInt());
  values_[key] = value;
  requestedKeys_.erase(key);
}

// Unlike getUserInfo(), this sends no request, and an unknown value counts as 0.
int64_t UserInfo::getGrowCount(int id) const {
  const auto found = values_.find({GROW, id});
  return found == values_.end() ? 0 : found->second.toInt();
}

void UserInfo::addWare(int id, int type, int64_t count) {
  if (count <= 0) return delWare(id, type);
  const auto ware = std::ranges::find_if(
      wares_, [=](const Ware& other) { return other.id == id && other.type == type; });
  if (ware != wares_.end())
    ware->count = count;
  else if (id)
    wares_.push_back({id, type, count});
}

void UserInfo::delWare(int id, int type) {
  std::erase_if(wares_, [=](const Ware& other) { return other.id == id && other.type == type; });
}

int64_t UserInfo::getWareCount(int id) const {
  const auto ware = std::ranges::find(wares_, id, &Ware::id);
  return ware == wares_.end() ? 0 : ware->count;
}
