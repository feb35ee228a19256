// What the monkey king's palace has for the player just now. It lights the tabs of its window and
// the panel of its room, whatever he has chosen there.
#pragma once

bool canFightSea();
bool canSmashOrForge();
