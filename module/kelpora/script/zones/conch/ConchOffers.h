// The offers to exchange conches for warheads, in the halls of the dragon's treasure and in the
// view before them. The VIP level limits the exchanges of a day; tokens allow some more. The
// layouts kelpora/res/zones/conch/Purse and Offers are included by the views. The functions below
// fill them, and update them when data() changes.
#pragma once

#include <functional>

#include "module/public/script/mvc/Parts.h"

// The offers that aren't sold out, {exchangeId, propId, propValue, torpedoConch, exchangeCount}
// each.
Value conchOffers();
constexpr int kUnlimitedExchanges = -9;  // the exchangeCount of an offer without a limit

void showConchCounts(const Parts& parts);
// `onExchangeOpened` is called when the player has opened an exchange.
void showConchOffers(const Parts& parts, std::function<void()> onExchangeOpened = {});
