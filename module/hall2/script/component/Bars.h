// The lobby's bars. Each comes from a layout that fills the screen, so a screen with other places
// for the same buttons brings a layout of its own. They keep themselves current.
#pragma once

#include <string>

#include "engine/scene/Node.h"

// Who the player is and owns; the counts lead to where there is more. A layout may leave out any of
// it.
Node& createTopBar(Node& parent, const std::string& layout = "public/TopBar.csb");
void fillTopBar(Node& node);  // the same for a screen that has these nodes in its own layout
// Offers and events, with the time that is left.
Node& createTopBtns(Node& parent, const std::string& layout = "public/TopBtns.csb");
// Exchange centre, welfare and what belongs to it, month card, VIP shop.
Node& createLeftBtns(Node& parent);
// Mail, tasks, ranks, activities; behind the last button what is needed less.
Node& createBottomBar(Node& parent);

// What they have in common: on a flat screen a bar shrinks into its corner, and where the screen
// has a notch it moves away from it.
enum class Corner { Left, Right };
Node& addBar(Node& parent, const std::string& layout, Corner corner, Vec2 notch = {});
