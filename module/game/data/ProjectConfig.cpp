/*
 * Keeps the registered games in one list and finds the first one with a given number or name. It
 * is filled by static initializers, before main runs.
 */
#include "module/game/data/ProjectConfig.h"

#include <algorithm>
#include <deque>

namespace {

// The list is created on the first call, so it exists for any initializer that registers a game,
// whichever source file comes first. A deque leaves its elements in place when it grows at the
// end, so pointers from find stay valid.
std::deque<ProjectConfig::Game>& games() {
  static std::deque<ProjectConfig::Game> registeredGames;
  return registeredGames;
}

template <class Test>
const ProjectConfig::Game* findIf(Test test) {
  const auto found = std::ranges::find_if(games(), test, &ProjectConfig::Game::def);
  return found == games().end() ? nullptr : &*found;
}

}  // namespace

bool ProjectConfig::add(ProjectDef def, Maker createApp) {
  games().push_back({std::move(def), std::move(createApp)});
  return true;
}

const ProjectConfig::Game* ProjectConfig::find(int id) {
  return findIf([id](const ProjectDef& def) { return def.id == id; });
}

const ProjectConfig::Game* ProjectConfig::find(std::string_view name) {
  return findIf([name](const ProjectDef& def) {
    return std::ranges::find(def.names, name) != def.names.end();
  });
}
