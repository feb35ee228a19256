// Animations that show and hide popups and panels.
#pragma once

#include <functional>

class Node;

// The panel appears: it grows from nothing, and its size swings a little at the end.
void popIn(Node& panel);
// The panel shrinks until it can't be seen.
void shrinkAway(Node& panel, std::function<void()> done);

// Hides a panel behind an edge of the screen. Returns a function that slides it in, to its position
// in the layout, and out again:
//   const auto slide = setUpSlidingPanel(part("Panel_VipReward"), Edge::Right);
//   click("Button_SeeVip", [slide] { slide(true); });
enum class Edge { Left, Right, Top, Bottom };
std::function<void(bool slideIn)> setUpSlidingPanel(Node& panel, Edge edge);
