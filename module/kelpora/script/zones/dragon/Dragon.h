// Whether the dragon's score is enough for its wheel. It lights the wheel's tab and the panel of
// the room.
#pragma once

bool canTurnWheel();
