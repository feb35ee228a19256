// What a player hears of by himself after a login, before the choice of a room.
#pragma once

class ViewBase;

// Who plays nothing else never sees the lobby, and is told here what that tells others: first what
// an update has brought, then the offers. Whoever has seen these is reminded of his account.
void greet();

// For members: the gold that was added today, or else an invitation. Null when there is nothing to
// tell.
ViewBase* showAddedGold();
ViewBase* showPrivilege();
