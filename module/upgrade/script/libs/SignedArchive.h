// An archive that updates what is here. Its signature lies beside it, "x.zip.sig"; what we did not
// sign is never unpacked. docs/updates.md says how to sign.
#pragma once

#include <string>

#include "engine/file/Archive.h"

enum class Installed { Yes, NotSigned, Broken };

// The signature also holds the place where the archive lies on the server, and so the version that
// it brings: nobody can offer an old one anew. Afterwards both files are gone, whatever came of it.
void installArchive(const std::string& archive, const std::string& url, const Object* owner,
                    std::function<void(Installed result)> done, UnpackProgress progress = {});
