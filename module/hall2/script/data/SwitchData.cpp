#include "module/hall2/script/data/SwitchData.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/file/Files.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/TopicData.h"
#include "module/hall2/script/utils/RedManager.h"

SwitchData::SwitchData() : keys_(files().readJson("hall2/res/json/switches.json")) {
  for (const Value& key : keys_["server"]) states_[key.toText()];
  states_.erase("");
}

const SwitchData::State& SwitchData::state(std::string_view key) const {
  static const State kOn;
  const auto found = states_.find(key);
  if (found != states_.end()) return found->second;
  logError("switches.json has no switch %s, so this feature is on: add it there",
           std::string(key).c_str());
  return kOn;
}

// Players see a timed topic only from a certain cannon level on. This is checked at each call and
// doesn't change the switch.
bool SwitchData::isLevelReached(std::string_view key) {
  const Value& feature = redManager().feature(key);
  return !feature.has("topic") || data().player.grow(Grow::KVOR_GUN_LV) >=
                                      TopicData::getMinCannonLevel(Topic(feature["topic"].toInt()));
}

void SwitchData::setState(std::string_view key, State newState) {
  if (state(key) == newState) return;
  states_[std::string(key)] = newState;
  changed(key);
}

void SwitchData::setFuncs(const Value& functions) {
  for (size_t i = 0; i < std::min(functions.size(), keys_["server"].size()); ++i) {
    const std::string key = keys_["server"][i].toText();
    const int value = int(functions[i].toInt());
    if (key.empty()) continue;
    if (keys_["dotted"].contains(key)) redManager().updateRedState(key, value == 2);
    setState(key, {value, value != 0});
  }
}

bool SwitchData::isOn(std::string_view key) const {
  if (keys_["neverSent"].contains(key)) return true;
  const State current = state(key);
  return current.serverValue && current.isEnabled && isLevelReached(key);
}

void SwitchData::updateStateByKey(std::string_view key, bool on) {
  const bool isTimedEvent = keys_["program"].contains(key);
  setState(key, {isTimedEvent ? 2 * on : state(key).serverValue, on});
}

void SwitchData::changeFuncsValue(std::string_view key, int value) {
  const State current = state(key);
  if (current.serverValue) setState(key, {value, current.isEnabled});
}
