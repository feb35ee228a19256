// What is made ready behind the progress bar, one step a frame: the services that listen from then
// on, the sheets of pictures that the whole lobby uses, the first sounds.
#pragma once

#include <functional>
#include <vector>

const std::vector<std::function<void()>>& loadingSteps();
