// Gift packs that are sold for money for a limited time. See Packs.cpp.
#pragma once

bool isVipRoomPackOnSale();  // whether a pack that unlocks the VIP room is on sale
