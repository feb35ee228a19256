// Windows that open by themselves after a login, before the player chooses a room.
#pragma once

class ViewBase;

// If the fishing game is the only game, players never see the lobby. For them this shows what the
// lobby shows to others: first the news of an update, then the offers. If they have seen these
// before, it reminds guests to create an account.
void showWelcomeWindows();

// For VIP players: shows the gold that was added today, otherwise an invitation to send their
// contact details. Returns null if there is neither.
ViewBase* showVipNews();
