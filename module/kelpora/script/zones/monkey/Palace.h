// Whether there is something to do in the monkey king's palace, whatever the player has chosen
// there: for the red dots of its tabs and the glow of the room's panel.
#pragma once

bool canPlaySeaCards();
bool canSmashEggOrForgeCudgel();
