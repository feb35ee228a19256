// The folders of the program's files and of its updates. Each path ends in "/".
#pragma once

#include <string>

struct Paths {
  std::string packageFolder;       // the installed package, or the source folder
  std::string moduleFolder;        // its modules
  std::string updateFolder;        // downloaded updates
  std::string updateModuleFolder;  // modules from updates, which replace those of the package
};

Paths paths();

// Sets the folders in which Files looks for resources: those from updates before the package's.
// Updates can be trusted, since only archives with a valid signature are unpacked.
void setSearchPaths();
