// Plays the music, effects and voices of the fishing game by their names. If a file has a different
// name, kelporaconfig/sounds.json contains it.
//
// Each room has its music. While a boss swims or is announced, the battle music replaces it:
//   bossMusic_ = sounds().playBossBgSound();  // until the returned pointer is released
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Object.h"
#include "engine/core/Value.h"
#include "module/kelpora/script/data/GameSingleton.h"

struct FishKind;

class KelporaSoundManager : public Object, public GameSingleton<KelporaSoundManager> {
 public:
  KelporaSoundManager();

  // --- Music ---
  void playBg(std::string_view name);  // of a room; during a battle it starts afterwards
  [[nodiscard]] std::shared_ptr<void> playBossBgSound();
  bool getIsPlayBossSound() const { return !battleMusicHold_.expired(); }
  void resumeBgMusic();   // after the player has switched music on
  void clearSoundData();  // when the player leaves the room

  // --- Effects and voices ---
  void playEffect(std::string_view name) const;
  // With `skipsIfRecent` the same voice isn't played again for 6 s.
  void playVoice(const std::string& name, bool skipsIfRecent = false);
  void playFishDeadSound(const FishKind& kind, bool isOwnCatch);  // some fish say something

  void preLoadEffect() const { preload("early"); }     // before the game opens
  void preLoadGameEffect() const { preload("room"); }  // before a room opens
  std::string getFullPathName(std::string_view name) const;

 private:
  struct BattleMusicHold;
  void playRoomMusic() const;
  void preload(std::string_view listName) const;

  const Value soundTable_;
  std::string roomMusic_;  // "" outside
  std::weak_ptr<BattleMusicHold> battleMusicHold_;
  std::map<std::string, double> voicePlayedAt_;  // by voice
};

inline KelporaSoundManager& sounds() { return KelporaSoundManager::instance(); }
