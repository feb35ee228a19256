// Creates trees of nodes from layout files. A layout is a text file with one node per line;
// docs/layouts.md describes it. x/Name.csb means the file x/Name.layout.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/node/Node.h"

// Returns null and logs an error if the layout is missing or empty. An invalid line is logged with
// the file name and line number, and the rest is still loaded.
Ref<Node> loadLayout(std::string_view path);
// The same with the text of a layout, for tests and small templates.
Ref<Node> parseLayout(std::string_view text, std::string_view nameForErrors);
// Loads several layouts into one node. Throws if one is missing.
Ref<Node> loadLayouts(const std::vector<std::string>& paths);

// Layouts are designed for a screen of 1280 x 720 points. If the screen has another height, a node
// can be adapted: it keeps its distance to the top or to the middle, or it is scaled.
enum class Fit { Top, Middle, Height };
void fitToScreen(Node& node, Fit fit);
