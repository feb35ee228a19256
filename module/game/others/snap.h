// Saves a screenshot in the photo album of the device.
#pragma once

#include <string>
#include <string_view>

// Returns the path at once; the file is written in the next frame. "" if there is no album, or if
// the player hasn't allowed access to it.
std::string snapImage(std::string_view fileNamePrefix);
