// What waits for the player in the sea monster's cave. It lights the tabs of its window and the
// panel of its room.
#pragma once

bool canDrawCards();
