// What a line of a layout can say: the kinds of nodes and their attributes, one table for each.
// Adding a row is all it takes.
#pragma once

#include "engine/layout/LayoutLine.h"
#include "engine/scene/Node.h"

bool isLayoutKind(std::string_view kind);

// The node of a line, with everything but its place. A node without a size is as large as its
// picture or text; one that has neither and is meant to hold others is as large as the room it
// gets. Throws a LayoutError on an unknown kind.
Ref<Node> makeLayoutNode(const LayoutLine& line, Size room);

// Throws a LayoutError on what such a node does not know.
void setLayoutAttribute(Node& node, const LayoutLine& line, const std::string& key,
                        const std::string& value);
