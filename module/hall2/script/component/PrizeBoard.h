// Prizes around a wheel or in a ring, and the light on the one that the server has drawn. The cells
// are copies of the board's Panel_prize, which has an Image_light; prizes count from 1.
//   fillWheel(*this, "Panel_wheel", prizes, showItem);
//   turnToPrize(part("Panel_wheel"), prize, [this] { … });
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "module/public/script/mvc/Parts.h"

// Eight on a wheel. A cell is as large as the wheel and shows its prize near the top; "first" is
// how far clockwise from the needle the first one lies.
void fillWheel(const Parts& view, std::string_view wheel, const Value& prizes,
               const Parts::Fill& fill, float first = 22.5f);
// Clockwise from the upper left, around a middle that is free.
void fillRing(const Parts& view, std::string_view ring, const Value& prizes,
              const Parts::Fill& fill);

void lightPrize(Node& board, int64_t prize);  // that one alone; 0: none

// Each ends with the light blinking on the prize. One that is not there ends it at once.
void restAtPrize(Node& wheel, int64_t prize);  // without a turn
void turnToPrize(Node& wheel, int64_t prize, std::function<void()> then);
// From the first cell on and round again, a step after each of the waits.
void runToPrize(Node& ring, const std::vector<double>& waits, std::function<void()> then);
