#include "module/config/Paths.h"

#include "engine/file/Files.h"

Paths paths() {
  const std::string update = files().writablePath() + "update/";
  return {PACKAGED_MODULES, update, update + "module/"};
}

void setSearchPaths() {
  const Paths at = paths();
  std::vector<std::string> folders{files().writablePath(), at.update};
  for (const std::string& modules : {at.updateModule, at.module})
    for (const char* folder : {"", "sdk/", "game/", "game/res/", "public/", "public/res/"})
      folders.push_back(modules + folder);
  folders.emplace_back(BUILT_MODULES);  // the descriptor sets, compiled from their .proto files
  files().setSearchPaths(std::move(folders));
}
