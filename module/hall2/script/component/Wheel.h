// Turns a wheel of prizes until it stops at the drawn one.
//   turnWheel(part("Image_wheel"), -60 * prizeNumber, [this] { … });
#pragma once

#include <functional>

class Node;

// Turns three times a second and stops at `stopAngle`. Returns the duration in seconds.
double turnWheel(Node& wheel, float stopAngle, std::function<void()> onStopped,
                 int totalSeconds = 5);
