// Loading signs for the time until a reply arrives.
#pragma once

#include <functional>

#include "engine/scene/Scene.h"

// Blocks all touches of the screen. The spinner, a turning wheel, appears after `spinnerDelay`. To
// end this, remove the returned node.
Node& blockScreen(Scene& scene, double spinnerDelay);

// Shows a turning wheel after 0.4 s. After 5 s there is also a button, which calls `retry`. To
// end this, remove the returned node.
Node& showLoading(Node& parent, Vec2 position, std::function<void()> retry);

// Hides a part of a screen that is empty before the reply, and shows the loading sign in its place.
// When the reply has arrived, call hideLoading().
void showLoadingInPlaceOf(Node& part, std::function<void()> retry);
void hideLoading(Node& part);
