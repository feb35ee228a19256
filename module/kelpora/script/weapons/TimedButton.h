// A button that presses itself when its player waits too long. Once pressed it rests for a moment,
// and only he presses it again.
#pragma once

#include <functional>

class Node;

void pressBy(Node& layout, double seconds, std::function<void()> act);  // its "Button"
