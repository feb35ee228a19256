// Updates of the lobby and of games: archives on the server. The signature of one lies beside it,
// "x.zip.sig"; what we did not sign is never unpacked. docs/updates.md says how to sign.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/file/Archive.h"
#include "module/config/Version.h"

struct Update {
  enum class Result { Taken, Missing, NotFetched, Refused, NotSigned, Broken };

  std::vector<std::string> urls;  // where one has nothing, the next is asked
  std::string file;               // the archive lies there until it is unpacked
  int retry = 2;
  std::function<bool(const std::string& signature)> accepts = {};  // before the archive is fetched
  std::function<void(double percent)> progress;
  std::function<void()> arrived;
  UnpackProgress unpacking = {};
  std::function<void(Result)> ended;
};

// For whoever has that version, 0.0 being nothing: what has changed since, and then the whole.
std::vector<std::string> updateUrls(const std::string& folder, const Version& here,
                                    const Version& offered);

// The signature also holds the place where the archive lies on the server, and so the version that
// it brings: nobody can offer an old one anew. Without its owner the work is given up.
void takeUpdate(const Update& update, const Object* owner);
