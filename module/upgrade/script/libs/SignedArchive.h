// An archive that updates what is here. Its signature lies beside it, "x.zip.sig"; what we did not
// sign is never unpacked.
#pragma once

#include <string>

#include "engine/file/Archive.h"

enum class Installed { Yes, NotSigned, Broken };

// Afterwards both files are gone, whatever came of it.
void installArchive(const std::string& archive, const Object* owner,
                    std::function<void(Installed result)> done, UnpackProgress progress = {});
