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
  std::string files, generated;

  Package() {
    const Handle<char, SDL_free> basePath(SDL_GetBasePath());
    const std::filesystem::path program = basePath ? basePath.get() : "./";
    const auto besideProgram = [&](const char* folder) {
      return (program / folder / "").lexically_normal().string();
    };
    files = generated = besideProgram(INSTALLED_FILES);
    if (std::filesystem::exists(files)) return;
    files = besideProgram(SOURCE_FILES);
    generated = program;
  }
};

const Package& package() {
  static const Package instance;
  return instance;
}

}  // namespace

Paths paths() {
  const std::string update = files().writablePath() + "update/";
  return {package().files, package().files + "module/", update, update + "module/"};
}

void setSearchPaths() {
  const Paths current = paths();
  std::vector<std::string> folders{current.update};
  // Last come the generated files: descriptor sets from .proto files, sounds from .sounds files.
  for (const std::string& moduleFolder :
       {current.updateModule, current.module, package().generated + "module/"})
    for (const char* folder : {"", "sdk/", "game/", "game/res/", "public/", "public/res/"})
      folders.push_back(moduleFolder + folder);
  files().setSearchPaths(std::move(folders));
}
