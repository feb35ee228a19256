// What is known of pictures and animations that are not there: their sizes and lengths, so that
// stand-ins take the same room and the same time. Read from every "art.manifest" in the search
// paths, earlier ones first, one a line: "game/exit.png 120x80", "spine/boss 2.5". A name counts
// with or without its leading folders.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Geometry.h"

class ArtManifest {
 public:
  Size size(std::string_view name) const;  // empty when it is not known
  double seconds(std::string_view name, double otherwise) const;

 private:
  struct Entry {
    Size size;
    double seconds = -1;
  };
  const Entry* find(std::string_view name) const;
  void read() const;

  mutable std::map<std::string, Entry, std::less<>> entries_;
  mutable std::vector<std::string> readFrom_;  // the search paths at the last reading
};

ArtManifest& artManifest();
