/*
 * Answers lookups by name from entries that are parsed on demand. Both public methods go through
 * find(), which calls read() again whenever the search paths differ from those of the last
 * reading. The mutable members hold this cache, so even const calls can change it.
 */
#include "engine/draw/ArtManifest.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/draw/Picture.h"
#include "engine/file/Files.h"

Size ArtManifest::pictureSize(std::string_view name) const {
  auto* entry = find(name);
  return entry ? entry->pictureSize : Size{};
}

double ArtManifest::animationSeconds(std::string_view name, double fallback) const {
  auto* entry = find(name);
  // An entry with a size keeps -1 here and gives the fallback, while a duration of 0 counts as
  // known.
  return entry && entry->animationSeconds >= 0 ? entry->animationSeconds : fallback;
}

const ArtManifest::Entry* ArtManifest::find(std::string_view name) const {
  if (searchPaths_ != files().searchPaths()) read();
  while (true) {
    if (auto found = entries_.find(name); found != entries_.end()) return &found->second;
    auto slash = name.find('/');
    if (slash == name.npos) return nullptr;
    // Drops the first folder and tries again: "game/ui/exit.png", then "ui/exit.png", then
    // "exit.png". So the most specific entry wins.
    name.remove_prefix(slash + 1);
  }
}

void ArtManifest::read() const {
  searchPaths_ = files().searchPaths();
  entries_.clear();
  for (auto& folder : searchPaths_) {
    auto path = folder + "art.manifest";
    int lineNumber = 0;
    for (auto& rawLine : split(files().read(path).value_or(""), "\n")) {
      ++lineNumber;
      auto line = trim(rawLine);
      // Splits at the last space, so a name may contain spaces itself.
      auto space = line.rfind(' ');
      if (line.empty() || line.starts_with('#')) continue;
      auto numbers = space == line.npos ? std::string_view() : line.substr(space + 1);
      auto separator = numbers.find('x');
      Entry entry;
      if (separator != numbers.npos)
        entry.pictureSize = {float(toNumber(numbers)),
                             float(toNumber(numbers.substr(separator + 1)))};
      else
        entry.animationSeconds = toNumber(numbers, -1);
      if (entry.pictureSize.empty() && entry.animationSeconds < 0)
        logError("%s:%d: expected a size such as 120x80, or a number of seconds", path.c_str(),
                 lineNumber);
      else
        entries_.emplace(trim(line.substr(0, space)), entry);
    }
  }
}

ArtManifest& artManifest() { return pictures().manifest; }
