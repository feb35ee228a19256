// When something waits in the gods' window: for its red dots, and for the glow of the panel.
#pragma once

bool hasGift();  // of a god who was invited often enough
bool canCompound();
