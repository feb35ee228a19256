// Finds and describes the visible nodes, for walks and their reports.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/node/Node.h"

// Whether the node itself is neither hidden nor scaled to 0. Doesn't check its ancestors.
bool isItselfVisible(const Node& node);

// Returns the frontmost visible node with that name, or else with that class. "name#2" is the one
// behind it, and so on; nodes that are side by side are counted from the first. A path finds a node
// anywhere inside another: "MailView/Button_close". "Panel_MailItem=开服好礼" is the one with that
// text, see showsText.
Node* findVisible(std::string_view path);

// The box of a node on the screen. If the node has no size, the box of its visible descendants.
Rect worldBox(const Node& node);

// All visible nodes that accept touches, in the order of the tree.
std::vector<Node*> tappableNodes(Node& node);

// Whether the node or a visible descendant displays this text. A * matches any characters.
bool showsText(const Node& node, std::string_view pattern);

// One node per line: name, class, text or picture, centre and size of its box.
std::string visibleTree();
std::string describeNode(const Node& node);
