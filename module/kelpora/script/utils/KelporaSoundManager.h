// The sounds of the fishing game by their names; kelporaconfig/sounds.json tells which file is
// called otherwise. A room has its music, and while a boss is there or on his way, that of the
// battle:
//   music_ = sounds().playBossBgSound();   until the fish lets go of it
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
  void playBg(std::string_view name);  // of a room; heard at once, or after the battle
  [[nodiscard]] std::shared_ptr<void> playBossBgSound();
  bool getIsPlayBossSound() const { return !battle_.expired(); }
  void resumeBgMusic();   // the player has switched music on
  void clearSoundData();  // the room is left

  // --- Effects and voices ---
  void playEffect(std::string_view name) const;
  void playVoice(const std::string& name, bool limited = false);  // limited: not again for 6 s
  void playFishDeadSound(const FishKind& kind, bool own);         // it may say something

  void preLoadEffect() const { preload("early"); }     // on the way into the game
  void preLoadGameEffect() const { preload("room"); }  // and into a room
  std::string getFullPathName(std::string_view name) const;

 private:
  struct Battle;
  void playRoomMusic() const;
  void preload(std::string_view list) const;

  const Value table_;
  std::string music_;  // of the room, "" outside
  std::weak_ptr<Battle> battle_;
  std::map<std::string, double> spoken_;  // when a voice was heard last
};

inline KelporaSoundManager& sounds() { return KelporaSoundManager::inPlay(); }
