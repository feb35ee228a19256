// Unpacks zip archives in the background. The files are only moved to the target folder after the
// whole archive has been read without an error. They replace files of the same name, and others
// stay. An archive is rejected if an entry has an absolute path, contains ".." or is a link.
//
// One file can be moved last, such as a list of the versions. If it exists, all others do, even if
// the program was killed in between.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"

using UnpackDone = std::function<void(const std::string& failure)>;  // "" on success
using UnpackProgress = std::function<void(int unpackedFileCount, int totalFileCount)>;
using UnpackCheck = std::function<void()>;  // throws to reject the archive

// 'done' and 'onProgress' are called in a frame. 'checkArchive' is called first, on the worker
// thread. If the owner is deleted, unpacking stops.
void unpack(std::string_view archivePath, std::string_view folder, const Object* owner,
            UnpackDone done, UnpackProgress onProgress = {}, std::string_view fileMovedLast = {},
            UnpackCheck checkArchive = {});

// The paths of an archive's files, without folders. Empty if it isn't a valid archive.
std::vector<std::string> filesInArchive(const std::string& archivePath);
