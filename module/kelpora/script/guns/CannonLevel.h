// The plus and minus buttons of the player's gun. They request the next level that the room and his
// gun allow. The gun changes when the server replies.
#pragma once

class Room;

void raiseCannonLevel(Room& room);
void lowerCannonLevel(Room& room);
