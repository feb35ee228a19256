// Zip archives, unpacked in the background. Nothing of the archive reaches its folder before all of
// it was read and found sound; then its files replace those of the same names, and others stay. An
// archive with an entry that is absolute, holds ".." or is a link is refused as a whole.
//
// A file that says what the others are can be moved last: whoever finds it finds all of them, also
// when the program ended half-way.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Object.h"

using UnpackDone = std::function<void(const std::string& failure)>;  // "" when all went well
using UnpackProgress = std::function<void(int files, int total)>;
using UnpackCheck = std::function<void()>;  // throws when it refuses the archive

// Both callbacks come with a frame. Without its owner the work is given up. The check comes before
// all else, and beside the frames, too.
void unpack(std::string_view archive, std::string_view folder, const Object* owner, UnpackDone done,
            UnpackProgress progress = {}, std::string_view last = {}, UnpackCheck check = {});
