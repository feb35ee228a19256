/*
 * Joins two opinions about each feature, the server's value and the program's permission, which
 * are kept together in one State per key. Apart from the keys in neverSent, a feature is on only
 * if both agree and the player's cannon level is high enough. Changes of a State after
 * construction go through setState, which sends changed only if something differs.
 */
#include "module/hall2/script/data/SwitchData.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/file/Files.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/RedManager.h"
#include "module/hall2/script/data/TopicData.h"

SwitchData::SwitchData() : keyLists_(files().readJson("hall2/res/json/switches.json")) {
  // Looking up a key creates it with the defaults of State, so until setFuncs runs a listed
  // feature has value 2 and is allowed.
  for (const Value& key : keyLists_["server"]) states_[key.toText()];
  states_.erase("");
}

const SwitchData::State& SwitchData::state(std::string_view key) const {
  static const State kOnState;
  const auto found = states_.find(key);
  if (found != states_.end()) return found->second;
  logError("switches.json has no switch %s, so this feature is on: add it there",
           std::string(key).c_str());
  return kOnState;
}

// Players see a timed topic only from a certain cannon level on. This is checked at each call and
// doesn't change the switch.
bool SwitchData::isLevelReached(std::string_view key) {
  const Value& feature = redManager().featureRow(key);
  return !feature.has("topic") ||
         data().player.count(Grow::KVOR_GUN_LV) >=
             TopicData::getMinCannonLevel(EventTopic(feature["topic"].toInt()));
}

void SwitchData::setState(std::string_view key, State newState) {
  if (state(key) == newState) return;
  // The new state is stored before the signal, so a receiver that calls isOn gets the new answer.
  states_[std::string(key)] = newState;
  changed(key);
}

void SwitchData::setFuncs(const Value& serverValues) {
  // Values and keys are matched by position, so an entry without a button still uses up its place.
  // The shorter list ends the loop.
  for (size_t i = 0; i < std::min(serverValues.size(), keyLists_["server"].size()); ++i) {
    const std::string key = keyLists_["server"][i].toText();
    const int value = int(serverValues[i].toInt());
    if (key.empty()) continue;
    if (keyLists_["dotted"].contains(key)) redManager().updateRedState(key, value == 2);
    // This also replaces the program's permission: value 1 allows a feature again that the program
    // had switched off.
    setState(key, {value, value != 0});
  }
}

bool SwitchData::isOn(std::string_view key) const {
  if (keyLists_["neverSent"].contains(key)) return true;
  const State currentState = state(key);
  return currentState.serverValue && currentState.isAllowedByProgram && isLevelReached(key);
}

void SwitchData::updateStateByKey(std::string_view key, bool on) {
  const bool isTimedEvent = keyLists_["program"].contains(key);
  // A timed event gets 2 or 0 as its value. Other keys keep the server's value, so with a 0 from
  // the server the feature stays off even if `on` is true.
  setState(key, {isTimedEvent ? 2 * on : state(key).serverValue, on});
}

void SwitchData::changeFuncsValue(std::string_view key, int value) {
  const State currentState = state(key);
  if (currentState.serverValue) setState(key, {value, currentState.isAllowedByProgram});
}
