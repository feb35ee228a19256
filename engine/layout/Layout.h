// Reads layout files into node trees. A layout is a text file that a person edits, one node a line;
// docs/layouts.md describes it. A layout asked for as x/Name.csb is read from x/Name.layout.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Node.h"

// Null, with a logged error, when there is no such layout or nothing in it. A faulty line is logged
// with the file's name and the line's number; the rest of the file still loads.
Ref<Node> loadLayout(std::string_view path);
// The same from text, for tests and small templates.
Ref<Node> parseLayout(std::string_view text, std::string_view nameForErrors);
// Several in one node; throws when one is missing.
Ref<Node> loadLayouts(const std::vector<std::string>& paths);

// Layouts are drawn for a screen of 1280 x 720 points. Where the design area is higher or lower
// than that, a node can follow: keep its distance to the top, to the middle, or scale with the
// height.
enum class Fit { Top, Middle, Height };
void fitToScreen(Node& node, Fit fit);
