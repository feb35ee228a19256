// Turns a wheel of prizes until it stops at the drawn one.
//   turnWheel(part("Image_wheel"), -60 * prize, [this] { … });
#pragma once

#include <functional>

class Node;

// Turns three times a second and stops at the angle `rest`. Returns the duration in seconds.
double turnWheel(Node& wheel, float rest, std::function<void()> then, int seconds = 5);
