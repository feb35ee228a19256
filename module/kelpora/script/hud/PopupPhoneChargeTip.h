// Opens the lottery of gold fish. First shows a tip about it, unless the player has hidden the tip
// for today.
#pragma once

void openGoldFishLottery();
