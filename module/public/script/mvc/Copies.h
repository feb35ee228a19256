// Copies of a template in a panel: what Parts::fillPanel is made of, and the same for things that
// stand in no lines.
#pragma once

#include "module/public/script/mvc/Parts.h"

// "fill" places each copy itself, as in a wheel or on a scale. Until then it is in the panel's
// middle.
void fillPlaced(const Parts& parts, std::string_view panel, std::string_view cell,
                const Value& records, const Parts::Fill& fill);

// The template, in the panel or elsewhere in the layout; the copies of an earlier filling go.
Node& templateFor(const Parts& parts, Node& panel, std::string_view cell);
Node& addCopy(Node& panel, const Node& from, Vec2 middle, float scale = 1);
