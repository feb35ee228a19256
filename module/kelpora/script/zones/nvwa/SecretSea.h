// When something waits in the window of the secret sea: for its red dots, and for the glow of the
// panel.
#pragma once

bool canClaimPower();   // the player has the beads that the five spirits take
bool canClaimWishes();  // a task is done, or enough of them
