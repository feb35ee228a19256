// Packs that are sold for money while an offer lasts: see Packs.cpp.
#pragma once

bool offersVipUnlock();  // one that opens the members' room
