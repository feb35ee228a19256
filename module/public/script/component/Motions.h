// How popups and panels come and go.
#pragma once

#include <functional>

class Node;

void popIn(Node& panel);  // from nothing to its size, a little beyond it and back
void popOut(Node& panel, std::function<void()> then);

// A panel that slides in from an edge of the screen and out again. It is out now, and stands where
// the layout put it when it is in.
//   const auto slide = slidePanel(part("Panel_VipReward"), Edge::Right);
//   click("Button_SeeVip", [slide] { slide(true); });
enum class Edge { Left, Right, Top, Bottom };
std::function<void(bool in)> slidePanel(Node& panel, Edge from);
