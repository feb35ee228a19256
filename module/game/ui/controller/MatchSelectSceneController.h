// Behind the choice of a room. The game's own music plays here.
#pragma once

#include "module/game/ui/controller/VQGameSceneController.h"

class MatchSelectSceneController : public VQGameSceneController {
 public:
  explicit MatchSelectSceneController(const Value& params);

  void onResume() override;
  void onDestory() override;
  void onBackPressed() override;  // to the lobby

  void signupMatch(int zoneId);  // into a room, if the server agrees
};
