// Behind the choice of a room. The game's own music ends with it.
#pragma once

#include "module/game/ui/controller/VQGameSceneController.h"

class MatchSelectSceneController : public VQGameSceneController {
 public:
  explicit MatchSelectSceneController(const Value& params);

  void onDestory() override;
  void onBackPressed() override;  // to the lobby

  void signupMatch(int zoneId);  // into a room, if the server agrees
};
