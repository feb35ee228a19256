// The screens that every game has, by number.
#pragma once

namespace VQSceneDef {

enum {
  ID_SWITCH_TO_GAME = 4,  // on the way into the game
  ID_MATCH_SELECT = 5,    // the choice of a room
  ID_PLAY = 100,          // the room
};

}  // namespace VQSceneDef
