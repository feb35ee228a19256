#include "module/hall2/script/data/PlayerStore.h"

#include <algorithm>

void PlayerStore::setPlayer(const Value& info) {
  player_.merge(info);
  if (info.has("gold")) setGrow(GOLD, info["gold"].toInt());
  setGrows(info["growId"], info["growValue"]);
}

int64_t PlayerStore::grow(int id) const {
  const auto found = grows_.find(id);
  return found == grows_.end() ? 0 : found->second;
}

void PlayerStore::setGrow(int id, int64_t value) {
  grows_[id] = value;
  changed(id);
}

void PlayerStore::setGrows(const Value& ids, const Value& values) {
  for (size_t i = 0; i < std::min(ids.size(), values.size()); ++i)
    setGrow(int(ids[i].toInt()), values[i].toInt());
}

void PlayerStore::resetData() {
  player_ = {};
  grows_.clear();
}
