#include "engine/draw/ArtManifest.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/draw/Picture.h"
#include "engine/file/Files.h"

Size ArtManifest::size(std::string_view name) const {
  auto* entry = find(name);
  return entry ? entry->size : Size{};
}

double ArtManifest::seconds(std::string_view name, double otherwise) const {
  auto* entry = find(name);
  return entry && entry->seconds >= 0 ? entry->seconds : otherwise;
}

const ArtManifest::Entry* ArtManifest::find(std::string_view name) const {
  if (readFrom_ != files().searchPaths()) read();
  while (true) {
    if (auto found = entries_.find(name); found != entries_.end()) return &found->second;
    auto slash = name.find('/');
    if (slash == name.npos) return nullptr;
    name.remove_prefix(slash + 1);
  }
}

void ArtManifest::read() const {
  readFrom_ = files().searchPaths();
  entries_.clear();
  for (auto& folder : readFrom_) {
    auto path = folder + "art.manifest";
    int number = 0;
    for (auto& text : split(files().read(path).value_or(""), "\n")) {
      ++number;
      auto line = trim(text);
      auto space = line.rfind(' ');
      if (line.empty() || line.starts_with('#')) continue;
      auto figures = space == line.npos ? std::string_view() : line.substr(space + 1);
      auto cross = figures.find('x');
      Entry entry;
      if (cross != figures.npos)
        entry.size = {float(toNumber(figures)), float(toNumber(figures.substr(cross + 1)))};
      else
        entry.seconds = toNumber(figures, -1);
      if (entry.size.empty() && entry.seconds < 0)
        logError("%s:%d: expected a size such as 120x80, or a number of seconds", path.c_str(),
                 number);
      else
        entries_.emplace(trim(line.substr(0, space)), entry);
    }
  }
}

ArtManifest& artManifest() { return pictures().manifest; }
