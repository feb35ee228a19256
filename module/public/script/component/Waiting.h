// Signs that a reply is on its way.
#pragma once

#include <functional>

#include "engine/scene/Scene.h"

// Over the whole screen: it keeps every finger from what lies beneath, but its wheel shows only
// when the answer takes a while.
Node& blockScreen(Scene& scene, double after);

// In place of something that is still to come: after a moment it turns, and when that takes long, a
// tap asks again. It stays until whoever gets the reply takes it away.
Node& showLoading(Node& parent, Vec2 at, std::function<void()> askAgain);

// For a part of a screen that has nothing to show before the reply: it is hidden, and that sign
// stands in its place.
void showLoadingInstead(Node& part, std::function<void()> askAgain);
void hideLoading(Node& part);
