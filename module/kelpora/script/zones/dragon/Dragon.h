// Whether the player's score is enough for the dragon's wheel: for the red dot of the tab and the
// glow of the room's panel.
#pragma once

bool canTurnWheel();
