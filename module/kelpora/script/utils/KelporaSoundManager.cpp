/*
 * Translates sound names into file paths and passes them to the shared sound manager. It remembers
 * the room's music apart from what is playing, so that battle music can replace it for a while.
 * The battle lasts as long as somebody holds the pointer from playBossBgSound(); the release of
 * the last copy brings the room's music back.
 */
#include "module/kelpora/script/utils/KelporaSoundManager.h"

#include "engine/core/Clock.h"
#include "module/game/sound/SoundManager.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/TableRows.h"
#include "module/public/script/utils/Random.h"
#include "module/public/script/utils/SoundCue.h"

namespace {
constexpr const char kLobbyMusic[] = "DaTing", kBattleMusic[] = "BossZhan";
constexpr double kMinVoiceIntervalSeconds = 6;
}  // namespace

struct KelporaSoundManager::BattleMusicHold {
  Weak<KelporaSoundManager> manager;

  ~BattleMusicHold() {
    // The manager is held weakly, so a hold that outlives it does nothing. Outside a room there is
    // no music to return to, and playRoomMusic() starts none.
    if (manager) manager->playRoomMusic();
  }
};

KelporaSoundManager::KelporaSoundManager() : soundTable_(readTable("sounds")) {}

std::string KelporaSoundManager::getFullPathName(std::string_view name) const {
  // A name without an entry in the table is itself the file name: "DaTing" then gives
  // "sound/fish/DaTing.mp3".
  return "sound/fish/" + soundTable_["files"][name].toText(name) + ".mp3";
}

void KelporaSoundManager::playRoomMusic() const {
  if (!roomMusic_.empty()) soundManager().playBg(getFullPathName(roomMusic_));
}

void KelporaSoundManager::playBg(std::string_view name) {
  roomMusic_ = name;
  currentClickSound = getFullPathName("ClickBtnEffect1");
  // During a battle the name is only stored. The end of the hold starts it.
  if (!getIsPlayBossSound()) playRoomMusic();
}

std::shared_ptr<void> KelporaSoundManager::playBossBgSound() {
  // Bosses that overlap share one hold: if two have it and one releases it, the battle music goes
  // on until the other does too.
  if (const auto battleMusicHold = battleMusicHold_.lock()) return battleMusicHold;
  const auto battleMusicHold = std::make_shared<BattleMusicHold>(this);
  // Stored as a weak pointer. A shared one would keep the hold alive and the battle would never
  // end.
  battleMusicHold_ = battleMusicHold;
  soundManager().playBg(getFullPathName(kBattleMusic));
  return battleMusicHold;
}

void KelporaSoundManager::resumeBgMusic() {
  const std::string name = roomMusic_.empty() ? kLobbyMusic : roomMusic_;
  soundManager().playBg(getFullPathName(getIsPlayBossSound() ? kBattleMusic : name));
}

void KelporaSoundManager::clearSoundData() {
  roomMusic_.clear();
  currentClickSound = kDefaultClickSound;
  soundManager().stopBg();
}

void KelporaSoundManager::playEffect(std::string_view name) const {
  if (!name.empty()) soundManager().playEffect(getFullPathName(name));
}

void KelporaSoundManager::playVoice(const std::string& name, bool skipsIfRecent) {
  const double now = steadySeconds();
  if (skipsIfRecent) {
    // The entry is inserted only for a voice that has none. For a voice played at 10 s, a request
    // at 16 s is dropped and one at 16.5 s is played. A dropped request doesn't move the stored
    // time, so repeated requests can't silence a voice for good.
    const auto [entry, isFirst] = voicePlayedAt_.try_emplace(name, now);
    if (!isFirst && now - entry->second <= kMinVoiceIntervalSeconds) return;
    entry->second = now;
  }
  soundManager().playVoice(getFullPathName(name));
}

void KelporaSoundManager::playFishDeadSound(const FishKind& kind, bool isOwnCatch) {
  const double chance = isOwnCatch ? kind.ownVoiceChance : kind.otherVoiceChance;
  // With a chance of 0.3 a draw of 0.2 speaks and 0.5 stays silent. The check for an empty list
  // also keeps size() - 1 below from wrapping around.
  if (kind.voices.empty() || randomBetween(0., 1.) >= chance) return;
  playVoice(kind.voices[randomBetween<size_t>(0, kind.voices.size() - 1)], true);
}

void KelporaSoundManager::preload(std::string_view listName) const {
  std::vector<std::string> files;
  for (const Value& name : soundTable_[listName]) files.push_back(getFullPathName(name.toText()));
  soundManager().preLoadEffect(files);
}
