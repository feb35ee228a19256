// In the halls of the dragon's treasure, and before them, conches buy warheads: as many a day as
// the player's VIP level allows, and some more for tokens. Two pieces of layout show it, and then
// follow the stores: kelpora/res/zones/conch/Purse and Offers.
#pragma once

#include <functional>

#include "module/public/script/mvc/Parts.h"

// What is not sold out, {exchangeId, propId, propValue, torpedoConch, exchangeCount} each.
Value conchOffers();
constexpr int kNoConchLimit = -9;  // an exchangeCount

void showConchPurse(const Parts& parts);
// "chosen" hears that the player has gone on to an exchange.
void showConchOffers(const Parts& parts, std::function<void()> chosen = {});
