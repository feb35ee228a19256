// A wheel of prizes that stops on the one the server has drawn.
//   turnWheel(part("Image_wheel"), -60 * prize, [this] { … });
#pragma once

#include <functional>

class Node;

// Fifteen times round in five seconds, which it returns, and on until the wheel rests at that
// angle.
double turnWheel(Node& wheel, float rest, std::function<void()> then);
