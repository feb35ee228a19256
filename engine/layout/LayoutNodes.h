// The kinds of nodes in layouts, and their attributes. To add one, add a row to its table.
#pragma once

#include "engine/layout/LayoutLine.h"
#include "engine/node/Node.h"

bool isLayoutKind(std::string_view kind);

// Creates the node of a line, without its position. Without a given size, it is as large as its
// picture or text. A container without a picture fills the available space. Throws a LayoutError if
// the kind is unknown.
Ref<Node> makeLayoutNode(const LayoutLine& line, Size availableSize);

// Throws a LayoutError if the node doesn't have this attribute.
void setLayoutAttribute(Node& node, const LayoutLine& line, const std::string& key,
                        const std::string& value);
