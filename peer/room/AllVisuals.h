// Shows all visuals of a room in a quarter of a minute, for a walk. The simulated players use each
// weapon, skin, wing, prop and skill one after the other, and catch every kind of fish.
#pragma once

class RoomServer;

bool showAllVisuals(RoomServer& room);  // false if the room has no simulated players
