// Prizes on a wheel or in a ring. The cells are copies of the board's Panel_prize. Its Image_light
// is visible at the drawn prize. Prizes are numbered from 1. In a ring, a light runs to the prize:
// see RunningLight.h.
//   fillWheel(*this, "Panel_wheel", prizes, showItem);
//   turnToPrize(part("Panel_wheel"), prizeNumber);
#pragma once

#include <cstdint>

#include "module/public/script/mvc/Parts.h"

// A wheel of eight prizes. Each cell is as large as the wheel and shows its prize near the top.
// `firstAngle` is the angle of the first prize, clockwise from the needle.
void fillWheel(const Parts& view, std::string_view wheelName, const Value& prizes,
               const Parts::FillFunction& fillCell, float firstAngle = 22.5f);
// Arranges the prizes along the edges of a rectangle, clockwise from the upper left.
void fillRectangularRing(const Parts& view, std::string_view ringName, const Value& prizes,
                         const Parts::FillFunction& fillCell);

void lightPrize(Node& board, int64_t prizeNumber);  // lights only this prize; 0 for none

// Shows in Text_won how often the draw has won this prize: x2. 0 hides the text.
void showWinCount(const Node& cell, int64_t winCount);

void jumpToPrize(Node& wheel, int64_t prizeNumber);
// Turns the wheel, then the light at the prize blinks. Returns the duration in seconds, or 0 if
// there is no such prize.
double turnToPrize(Node& wheel, int64_t prizeNumber);
