// A wheel of prizes that stops on the one the server has drawn.
//   turnWheel(part("Image_wheel"), -60 * prize, [this] { … });
#pragma once

#include <functional>

class Node;

// Three times round a second, and on until the wheel rests at that angle. Returns the seconds.
double turnWheel(Node& wheel, float rest, std::function<void()> then, int seconds = 5);
