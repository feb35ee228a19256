// Copies a template node into a panel. Parts::fillPanel() uses these functions to arrange the
// copies in lines. Use fillAtPositions() for other arrangements, such as a wheel.
#pragma once

#include "module/public/script/mvc/Parts.h"

// Like Parts::fillPanel(), but `fill` has to set the position of each copy. Before, it is in the
// middle of the panel.
void fillAtPositions(const Parts& parts, std::string_view panelPath, std::string_view cellPath,
                     const Value& records, const Parts::FillFunction& fill);

// Finds the template, in the panel or elsewhere in the layout, and hides it. Removes earlier
// copies.
Node& prepareTemplate(const Parts& parts, Node& panel, std::string_view cellPath);
Node& addCopy(Node& panel, const Node& templateNode, Vec2 middle, float scale = 1);
