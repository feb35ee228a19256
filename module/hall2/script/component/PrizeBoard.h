// Prizes around a wheel or in a ring. The cells are copies of the board's Panel_prize, which has an
// Image_light for the one that the server has drawn; prizes count from 1. In a ring a light runs to
// it, see RunningLight.h.
//   fillWheel(*this, "Panel_wheel", prizes, showItem);
//   turnToPrize(part("Panel_wheel"), prize);
#pragma once

#include <cstdint>

#include "module/public/script/mvc/Parts.h"

// Eight on a wheel. A cell is as large as the wheel and shows its prize near the top; "first" is
// how far clockwise from the needle the first one lies.
void fillWheel(const Parts& view, std::string_view wheel, const Value& prizes,
               const Parts::Fill& fill, float first = 22.5f);
// Clockwise from the upper left, around a middle that is free.
void fillRing(const Parts& view, std::string_view ring, const Value& prizes,
              const Parts::Fill& fill);

void lightPrize(Node& board, int64_t prize);  // that one alone; 0: none

// How often a draw has won that one, in its Text_won: x2. 0 clears it.
void showWins(const Node& cell, int64_t times);

void restAtPrize(Node& wheel, int64_t prize);
// Ends with the light blinking on the prize. Tells how long it takes: no time for a prize that is
// not there.
double turnToPrize(Node& wheel, int64_t prize);
