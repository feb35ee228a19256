#include "module/config/Paths.h"

#include "engine/file/Files.h"

Paths paths() {
  const std::string update = files().writablePath() + "update/";
  return {PACKAGED_MODULES, update, update + "module/"};
}

void setSearchPaths() {
  const Paths at = paths();
  std::vector<std::string> folders{files().writablePath(), at.update};
  // Behind them what is built: descriptor sets from .proto files, sounds from .sounds files.
  for (const std::string& modules : {at.updateModule, at.module, std::string(BUILT_MODULES)})
    for (const char* folder : {"", "sdk/", "game/", "game/res/", "public/", "public/res/"})
      folders.push_back(modules + folder);
  files().setSearchPaths(std::move(folders));
}
