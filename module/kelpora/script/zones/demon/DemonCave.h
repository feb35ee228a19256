// Whether the player can draw cards in the sea monster's cave: for the red dot of the tab and the
// glow of the room's panel.
#pragma once

bool canDrawCards();
