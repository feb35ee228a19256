// What is on the screen, for those who cannot see it: walks and people reading their reports.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Node.h"

// Whether there is anything of it, as far as it has a say: it is neither hidden nor scaled to 0.
bool isThere(const Node& node);

// The frontmost visible node of that name, or else of that class; "name#2" is the one behind it,
// and so on. Of what lies side by side the first one counts first. A path asks for a node somewhere
// within another: "MailView/Button_close". "Panel_MailItem=开服好礼" is the one that says so, see
// showsText.
Node* findVisible(std::string_view path);

// Where it is on the screen; without a size of its own it is as large as what can be seen of it.
Rect worldBox(const Node& node);

// All that a finger could press, in the order of the tree.
std::vector<Node*> tappable(Node& node);

// Whether that text stands on the node or on something visible in it; a * stands for any
// characters.
bool showsText(const Node& node, std::string_view pattern);

// One node a line: name, class, text or picture, middle and size of its box.
std::string visibleTree();
std::string describeNode(const Node& node);
