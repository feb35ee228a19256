// The plus and minus buttons of the own gun. They ask for the next level that the room and the
// player's own gun allow; the server's echo changes it, for all to see.
#pragma once

class Room;

void raiseLevel(Room& room);
void lowerLevel(Room& room);
