// The games that the lobby can start. Each registers beside its own code:
//   REGISTER_GAME(Kelpora, {.id = 100, .names = {"kelpora", "kvor"}, .dir = "kelpora"});
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"

class GameApp;

struct ProjectDef {
  int id;                             // of the package, of its game and of its screens
  std::vector<std::string> names;     // what the servers call it
  std::string dir;                    // the folder of its views and resources
  std::vector<int> domainGrow;        // the kinds of things that the server counts for it
  std::string lobbyBgSound;           // heard while a room is chosen
  int zones = 0;                      // its rooms go by 1 to that; 0: the server knows them
  std::vector<std::string> pictures;  // folders within its own where some go by their bare names
};

struct ProjectConfig {
  using Maker = std::function<Ref<GameApp>(const ProjectDef& def)>;
  struct Game {
    ProjectDef def;
    Maker make;
  };

  static bool add(ProjectDef def, Maker make);
  static const Game* find(int id);  // null: no such game in this build
  static const Game* find(std::string_view name);
};

#define REGISTER_GAME(Class, ...)                           \
  static const bool registered##Class = ProjectConfig::add( \
      __VA_ARGS__, [](const ProjectDef& def) { return Ref<GameApp>(make<Class>(def)); })
