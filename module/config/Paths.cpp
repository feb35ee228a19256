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
  std::string filesFolder, generatedFolder;

  Package() {
    const Handle<char, SDL_free> basePath(SDL_GetBasePath());
    const std::filesystem::path programFolder = basePath ? basePath.get() : "./";
    const auto besideProgram = [&](const char* folder) {
      return (programFolder / folder / "").lexically_normal().string();
    };
    filesFolder = generatedFolder = besideProgram(INSTALLED_FILES);
    if (std::filesystem::exists(filesFolder)) return;
    filesFolder = besideProgram(SOURCE_FILES);
    generatedFolder = programFolder;
  }
};

const Package& package() {
  static const Package instance;
  return instance;
}

}  // namespace

Paths paths() {
  const std::string updateFolder = files().writableFolder() + "update/";
  return {package().filesFolder, package().filesFolder + "module/", updateFolder,
          updateFolder + "module/"};
}

void setSearchPaths() {
  const Paths currentPaths = paths();
  std::vector<std::string> folders{currentPaths.updateFolder};
  // Last come the generated files: descriptor sets from .proto files, sounds from .sounds files.
  for (const std::string& moduleFolder :
       {currentPaths.updateModuleFolder, currentPaths.moduleFolder,
        package().generatedFolder + "module/"})
    for (const char* folder : {"", "sdk/", "game/", "game/res/", "public/", "public/res/"})
      folders.push_back(moduleFolder + folder);
  files().setSearchPaths(std::move(folders));
}
