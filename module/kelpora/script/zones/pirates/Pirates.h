// What the pirates' zone has for the player just now. It lights the tabs of the window and the
// panel of the room.
#pragma once

bool canOpenTreasury();
