#include "module/config/Paths.h"

#include <SDL_filesystem.h>
#include <SDL_stdinc.h>

#include <filesystem>

#include "engine/core/Handle.h"
#include "engine/file/Files.h"

namespace {

// The folders with the program's files and with the files that the build generates. An installed
// program has both in one folder; in a build tree, the first is the source folder. They are found
// relative to the program file, so everything can be moved as a whole.
struct Package {
  std::string files, built;

  Package() {
    const Handle<char, SDL_free> base(SDL_GetBasePath());
    const std::filesystem::path program = base ? base.get() : "./";
    const auto beside = [&](const char* folder) {
      return (program / folder / "").lexically_normal().string();
    };
    files = built = beside(INSTALLED_FILES);
    if (std::filesystem::exists(files)) return;
    files = beside(SOURCE_FILES);
    built = program;
  }
};

const Package& package() {
  static const Package found;
  return found;
}

}  // namespace

Paths paths() {
  const std::string update = files().writablePath() + "update/";
  return {package().files, package().files + "module/", update, update + "module/"};
}

void setSearchPaths() {
  const Paths at = paths();
  std::vector<std::string> folders{at.update};
  // Last come the generated files: descriptor sets from .proto files, sounds from .sounds files.
  for (const std::string& modules : {at.updateModule, at.module, package().built + "module/"})
    for (const char* folder : {"", "sdk/", "game/", "game/res/", "public/", "public/res/"})
      folders.push_back(modules + folder);
  files().setSearchPaths(std::move(folders));
}
