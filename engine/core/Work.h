// Work beside the frames, on a thread of its own. It touches no Object; a frame fetches its result.
#pragma once

#include <functional>
#include <thread>

std::jthread startWork(std::function<void(std::stop_token)> work);

// Off screen the frames wait for it: on a clock of its own the program must not run out of patience
// because the machine is slow.
void awaitWork();
