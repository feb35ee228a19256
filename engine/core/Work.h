// Background work on a separate thread. It must not use any Object. A later frame fetches its
// result.
#pragma once

#include <functional>
#include <thread>

std::jthread startWork(std::function<void(std::stop_token)> work);

// Waits for all background work. Frames off screen do this: their clock is faster than real time,
// so a slow machine would cause timeouts.
void awaitWork();
