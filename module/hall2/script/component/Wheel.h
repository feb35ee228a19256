// A wheel of prizes that stops on the one the server has drawn.
//   turnWheel(part("Image_wheel"), restOfEight(prize), [this] { … });
#pragma once

#include <functional>

class Node;

// Fifteen times round in five seconds, and on until the wheel rests at that angle.
void turnWheel(Node& wheel, float rest, std::function<void()> then);
// With eight sectors, the first of them clockwise from the needle and counted from 1.
constexpr float restOfEight(int sector) { return 22.5f - 45 * float(sector); }
