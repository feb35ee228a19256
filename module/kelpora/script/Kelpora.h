// The fishing game, for as long as the player is in it: what it knows by heart, its sounds, its
// talk with the server.
#pragma once

#include <map>
#include <string>

#include "engine/anim/SkeletonData.h"
#include "module/game/GameApp.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/sdk/pb/BaseMsg.h"

class Kelpora : public GameApp {
 public:
  static constexpr int kId = 100;

  using GameApp::GameApp;
  void begin() override;

  std::map<std::string, Ref<SkeletonData>> figures;  // what a room has loaded stays at hand

 private:
  const Tables tables_;
  KelporaSoundManager sounds_;
  Ref<BaseMsg> room_;
};

inline Kelpora& kelpora() { return GameApp::current<Kelpora>(); }
