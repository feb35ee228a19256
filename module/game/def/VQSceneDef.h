// The numbers of the screens that every game has.
#pragma once

namespace VQSceneDef {

enum {
  ID_SWITCH_TO_GAME = 4,  // the loading screen
  ID_MATCH_SELECT = 5,    // the room selection
  ID_PLAY = 100,          // the room
};

}  // namespace VQSceneDef
