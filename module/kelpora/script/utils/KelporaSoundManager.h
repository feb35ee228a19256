// Plays the music, effects and voices of the fishing game by their names. If a file has a different
// name, kelporaconfig/sounds.json contains it.
//
// Each room has its music. While a boss swims or is announced, the battle music replaces it:
//   music_ = sounds().playBossBgSound();  // until the returned pointer is released
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Object.h"
#include "engine/core/Value.h"
#include "module/kelpora/script/utils/GameSingleton.h"

struct FishKind;

class KelporaSoundManager : public Object, public GameSingleton<KelporaSoundManager> {
 public:
  KelporaSoundManager();

  // --- Music ---
  void playBg(std::string_view name);  // of a room; during a battle it starts afterwards
  [[nodiscard]] std::shared_ptr<void> playBossBgSound();
  bool getIsPlayBossSound() const { return !battle_.expired(); }
  void resumeBgMusic();   // after the player has switched music on
  void clearSoundData();  // when the player leaves the room

  // --- Effects and voices ---
  void playEffect(std::string_view name) const;
  void playVoice(const std::string& name, bool limited = false);  // limited: not again for 6 s
  void playFishDeadSound(const FishKind& kind, bool isOwn);       // some fish say something

  void preLoadEffect() const { preload("early"); }     // before the game opens
  void preLoadGameEffect() const { preload("room"); }  // before a room opens
  std::string getFullPathName(std::string_view name) const;

 private:
  struct Battle;
  void playRoomMusic() const;
  void preload(std::string_view list) const;

  const Value table_;
  std::string music_;  // of the room, "" outside
  std::weak_ptr<Battle> battle_;
  std::map<std::string, double> voicePlayedAt_;  // by voice
};

inline KelporaSoundManager& sounds() { return KelporaSoundManager::instance(); }
