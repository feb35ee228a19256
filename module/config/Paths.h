// Where things lie. Every folder ends in "/".
#pragma once

#include <string>

struct Paths {
  std::string package;       // what came with the program
  std::string module;        // its modules
  std::string update;        // what updates are made of
  std::string updateModule;  // what an update brought in place of the package's
};

Paths paths();

// Of what is ours: what an update brought, which was signed, goes before the package.
void setSearchPaths();
