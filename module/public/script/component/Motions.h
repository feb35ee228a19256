// Animations that show and hide popups and panels.
#pragma once

#include <functional>

class Node;

void popIn(Node& panel);  // grows to a little more than its size, then shrinks to it
void popOut(Node& panel, std::function<void()> done);

// Hides a panel behind an edge of the screen. Returns a function that slides it in, to its position
// in the layout, and out again:
//   const auto slide = slidePanel(part("Panel_VipReward"), Edge::Right);
//   click("Button_SeeVip", [slide] { slide(true); });
enum class Edge { Left, Right, Top, Bottom };
std::function<void(bool slideIn)> slidePanel(Node& panel, Edge edge);
