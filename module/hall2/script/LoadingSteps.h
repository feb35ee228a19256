// What the lobby loads behind the progress bar, one step per frame: the services that must listen
// from then on, the picture sheets that all its screens use, and the first sounds.
#pragma once

#include <functional>
#include <vector>

const std::vector<std::function<void()>>& loadingSteps();
