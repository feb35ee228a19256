// Handlers for the exchange offers of activities: eggs, gems and the like for other items, and
// flower signs for gold. Some offers are limited.
#pragma once

class GameServer;

void addExchangeOfferHandlers(GameServer& game);
