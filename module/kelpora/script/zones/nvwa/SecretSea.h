// Whether the player can claim something in the window of the secret sea: for its red dots and the
// panel's glow.
#pragma once

bool canClaimSpiritPower();  // he has enough beads for the five spirits
bool canClaimTaskReward();   // a task is done, or a stage is reached
