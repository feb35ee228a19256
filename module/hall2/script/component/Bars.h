// The bars of the lobby. Each is a layout that fills the screen. A screen that arranges the buttons
// differently passes its own layout. The bars update themselves.
#pragma once

#include <string>

#include "engine/node/Node.h"

// The player's avatar, name, VIP level and money. A tap on an amount opens the shop, or for
// coupons the exchange mall. The layout may omit any of these nodes.
Node& createTopBar(Node& parent, const std::string& layout = "public/TopBar.csb");
void fillTopBar(Node& node);  // the same for a screen that has these nodes in its own layout
// Offers and events, with the remaining time.
Node& createTopBtns(Node& parent, const std::string& layout = "public/TopBtns.csb");
// Exchange centre, welfare with its submenu, month card, VIP shop.
Node& createLeftBtns(Node& parent);
// Mail, tasks, ranks, activities. The last button opens a menu with the rest.
Node& createBottomBar(Node& parent);

// Adds a bar to `parent`. On screens wider than 16:9 the bar shrinks towards its corner. If the
// screen has a notch, the bar moves by `notchOffset`.
enum class Side { Left, Right };
Node& addBar(Node& parent, const std::string& layout, Side side, Vec2 notchOffset = {});
