// Green dragon balls call the ghost ship; a golden one takes more of them.
#include "engine/action/Actions.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/zones/ZoneNews.h"
#include "module/kelpora/script/zones/ZonePanel.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Cmd.h"

namespace {

// Adds a panel to the room that compares the player's green dragon balls with the price of the
// ghost ship, and whose button calls the ship. The text, the filling and the button all go through
// balls() and price(), which read data() at each call, so they follow the same two numbers. The
// handlers below deal with the treasure info, which the glow reads, and with the notice that a
// ship was called.
int64_t balls() { return data().player.grow(Grow::DRAGON_BALL_GREEN_ID); }
// Type 1 costs 30 balls, and every other value costs 10.
int64_t price() { return data().player.grow(Grow::GHOST_SHIP_TYPE) == 1 ? 30 : 10; }
bool canCall() { return balls() >= price(); }

const bool panel = addZonePanel(
    "Node_captain",
    {.words = [] { return std::to_string(balls()) + "/" + std::to_string(price()); },
     .filled = [] { return 100 * float(balls()) / float(price()); },
     .glows =
         [] {
           // There are two separate reasons to glow, so the panel can glow while the balls don't
           // suffice for a ship.
           return canCall() ||
                  reachesDearest(data().zones.get("shipmaster_treasure_info")["treasureInfo"],
                                 Grow::Pirate_Integral);
         },
     .button = {.text = "幽灵船", .isReady = canCall, .act = [](Room&) {
                  // The cast gives both branches of the conditional the type void.
                  canCall() ? void(cmd("fish_call_ghost_ship"))
                            : newTip("赶快去渔场捕获幽灵船长获得绿龙珠吧!");
                }}});

const bool news = Room::hears({
    keeps("shipmaster_treasure_info"),
    sets("shipmaster_treasure_info"),
    // The panel makes way for the own ship.
    {"fish_call_ghost_ship",
     [](Room& room, SeatRecord& seat, const Value& call) {
       Node* panel = zonePanel(room);
       if (!seat.isSelf || !panel) return;
       constexpr float kAway = 180;
       // animTime is in milliseconds: 3000 keeps the panel away for 3 s. The two moves are
       // relative and cancel each other out.
       panel->runAction(sequence(moveBy(0.1, {0, kAway}), wait(call["animTime"].toDouble() / 1000),
                                 moveBy(0.1, {0, -kAway})));
     }},
});

}  // namespace
