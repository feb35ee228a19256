// The controller of the room selection. Stops the game's music when it is closed.
#pragma once

#include "module/game/ui/controller/VQGameSceneController.h"

class MatchSelectSceneController : public VQGameSceneController {
 public:
  explicit MatchSelectSceneController(const Value& params);

  void onDestory() override;
  void onBackPressed() override;  // to the lobby

  void signupMatch(int zoneId);  // enters a room, if the server agrees
};
