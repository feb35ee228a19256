// Whether there is something to do in the gods' window: for its red dots and the panel's glow.
#pragma once

bool hasClaimableGift();  // a god was caught often enough
bool canCombineEdicts();
