// The fishing game. It exists as long as the player is in it, with its tables, sounds and messages.
#pragma once

#include <map>
#include <string>

#include "engine/layout/SkeletonData.h"
#include "module/game/GameApp.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/sdk/pb/BaseMsg.h"

class Kelpora : public GameApp {
 public:
  static constexpr int kId = 100;

  using GameApp::GameApp;
  void createMessageManagers() override;

  std::map<std::string, Ref<SkeletonData>> loadedFigures;  // figures of earlier rooms stay loaded

 private:
  const Tables tables_;
  KelporaSoundManager sounds_;
  Ref<BaseMsg> roomMessageManager_;
};

inline Kelpora& kelpora() { return GameApp::current<Kelpora>(); }
