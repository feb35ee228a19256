// The art manifest: sizes of missing pictures and durations of missing animations, so that
// placeholders take the same space and time. It is read from every "art.manifest" in the search
// paths; earlier paths have priority. Each line has a name and a size or a number of seconds:
// "game/exit.png 120x80", "spine/boss 2.5". An entry without a folder, such as "exit.png", is
// valid in all folders.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Geometry.h"

class ArtManifest {
 public:
  Size pictureSize(std::string_view name) const;  // empty if unknown
  double animationSeconds(std::string_view name, double fallback) const;

 private:
  struct Entry {
    Size pictureSize;
    double animationSeconds = -1;
  };
  const Entry* find(std::string_view name) const;
  void read() const;

  mutable std::map<std::string, Entry, std::less<>> entries_;
  mutable std::vector<std::string> searchPaths_;  // at the last reading
};

ArtManifest& artManifest();
