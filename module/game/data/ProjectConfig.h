// The games that the lobby can open. Each game registers itself next to its own code:
//   REGISTER_GAME(Kelpora, {.id = 100, .names = {"kelpora", "kvor"}, .dir = "kelpora"});
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"

class GameApp;

struct ProjectDef {
  int id;                          // used by the server, and for the game's screens
  std::vector<std::string> names;  // the names that the servers use
  std::string dir;                 // the folder of its code and resources
  std::vector<int> domainGrow;     // groups of item counts to request when it is opened
  std::string lobbyBgSound;        // music for the room selection
  int zoneCount = 0;               // its rooms are 1 to this; 0 if only the server knows them
  // Subfolders whose pictures are found by file name alone.
  std::vector<std::string> pictureFolders;
};

struct ProjectConfig {
  using Maker = std::function<Ref<GameApp>(const ProjectDef& def)>;
  struct Game {
    ProjectDef def;
    Maker createApp;
  };

  static bool add(ProjectDef def, Maker createApp);
  static const Game* find(int id);  // null if this build doesn't contain the game
  static const Game* find(std::string_view name);
};

#define REGISTER_GAME(Class, ...)                           \
  static const bool registered##Class = ProjectConfig::add( \
      __VA_ARGS__, [](const ProjectDef& def) { return Ref<GameApp>(make<Class>(def)); })
