// The guests of a room use each weapon, skin, wing, prop and skill that there is, one after the
// other, and catch every kind of fish: a quarter of a minute in which a walk sees all sights of a
// room.
#pragma once

class RoomServer;

bool parade(RoomServer& room);  // false: there are no guests
