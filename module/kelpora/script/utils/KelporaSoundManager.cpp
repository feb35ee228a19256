#include "module/kelpora/script/utils/KelporaSoundManager.h"

#include "engine/core/Clock.h"
#include "module/game/sound/SoundManager.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/utils/TableRows.h"
#include "module/public/script/utils/Random.h"
#include "module/public/script/utils/SoundCue.h"

namespace {
constexpr const char kLobbyMusic[] = "DaTing", kBattleMusic[] = "BossZhan";
constexpr double kMinVoiceInterval = 6;
}  // namespace

struct KelporaSoundManager::Battle {
  Weak<KelporaSoundManager> sounds;

  ~Battle() {
    if (sounds) sounds->playRoomMusic();
  }
};

KelporaSoundManager::KelporaSoundManager() : table_(readTable("sounds")) {}

std::string KelporaSoundManager::getFullPathName(std::string_view name) const {
  return "sound/fish/" + table_["files"][name].toText(name) + ".mp3";
}

void KelporaSoundManager::playRoomMusic() const {
  if (!music_.empty()) soundManager().playBg(getFullPathName(music_));
}

void KelporaSoundManager::playBg(std::string_view name) {
  music_ = name;
  clickSound = getFullPathName("ClickBtnEffect1");
  if (!getIsPlayBossSound()) playRoomMusic();
}

std::shared_ptr<void> KelporaSoundManager::playBossBgSound() {
  if (const auto battle = battle_.lock()) return battle;
  const auto battle = std::make_shared<Battle>(this);
  battle_ = battle;
  soundManager().playBg(getFullPathName(kBattleMusic));
  return battle;
}

void KelporaSoundManager::resumeBgMusic() {
  const std::string name = music_.empty() ? kLobbyMusic : music_;
  soundManager().playBg(getFullPathName(getIsPlayBossSound() ? kBattleMusic : name));
}

void KelporaSoundManager::clearSoundData() {
  music_.clear();
  clickSound = kClickSound;
  soundManager().stopBg();
}

void KelporaSoundManager::playEffect(std::string_view name) const {
  if (!name.empty()) soundManager().playEffect(getFullPathName(name));
}

void KelporaSoundManager::playVoice(const std::string& name, bool limited) {
  const double now = steadySeconds();
  if (limited) {
    const auto [entry, isFirst] = voicePlayedAt_.try_emplace(name, now);
    if (!isFirst && now - entry->second <= kMinVoiceInterval) return;
    entry->second = now;
  }
  soundManager().playVoice(getFullPathName(name));
}

void KelporaSoundManager::playFishDeadSound(const FishKind& kind, bool isOwn) {
  const double chance = isOwn ? kind.voiceOwn : kind.voiceOther;
  if (kind.voices.empty() || randomBetween(0., 1.) >= chance) return;
  playVoice(kind.voices[randomBetween<size_t>(0, kind.voices.size() - 1)], true);
}

void KelporaSoundManager::preload(std::string_view list) const {
  std::vector<std::string> files;
  for (const Value& name : table_[list]) files.push_back(getFullPathName(name.toText()));
  soundManager().preLoadEffect(files);
}
