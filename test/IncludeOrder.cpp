// Folders are layers. A file may include only headers from its own layer and lower ones. Including
// a header from a higher layer creates a circular dependency.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>

// From lowest to highest. Anything else, like App.cpp, is in the highest layer.
static const std::map<std::string, std::vector<std::string>> kLayersByFolder{
    {"", {"engine", "host", "module", "peer", "src", "test", "bench"}},
    {"engine/",
     {"core", "file", "codec", "net", "sound", "draw", "node", "scene", "ui", "layout", "Engine.h",
      "walk"}},
    {"module/",
     {"Service.h", "config", "public", "sdk", "App.h", "upgrade", "game", "hall2", "kelpora"}},
    {"module/public/script/", {"event", "utils", "mvc", "component"}},
    {"module/sdk/",
     {"ui", "Message.h", "util", "network", "VQSDK.h", "pb", "stores", "scenestack"}},
    {"module/game/", {"def", "data", "sound", "GameApp.h", "controller", "ui", "others"}},
    {"module/hall2/script/", {"data", "Hall.h", "managers", "component", "pb", "views"}},
    {"module/kelpora/script/",
     {"data", "utils", "Kelpora.h", "room", "fish", "guns", "wins", "catches", "weapons", "guides",
      "bonus", "offers", "hud", "tasks", "zones", "selection", "unopened"}},
    {"peer/", {"net", "server", "lobby", "room"}},
};

static std::vector<std::string> sourceFiles() {
  std::vector<std::string> paths;
  for (const char* folder : {"bench", "engine", "host", "module", "peer", "src", "test"})
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
      if (file.path().extension() == ".cpp" || file.path().extension() == ".h")
        paths.push_back(file.path());
  return paths;
}

TEST(IncludeOrder, FilesIncludeOnlyTheirLayerAndLowerOnes) {
  const std::string directive = "#include \"";
  for (const std::string& path : sourceFiles()) {
    std::ifstream lines(path);
    for (std::string line; std::getline(lines, line);) {
      if (!line.starts_with(directive)) continue;
      const std::string header = line.substr(directive.size(), line.rfind('"') - directive.size());
      for (const auto& [folder, layers] : kLayersByFolder) {
        if (!path.starts_with(folder) || !header.starts_with(folder)) continue;
        const auto layerOf = [&](const std::string& file) {
          const std::string rest = file.substr(folder.size());
          return std::ranges::find(layers, rest.substr(0, rest.find('/'))) - layers.begin();
        };
        EXPECT_LE(layerOf(header), layerOf(path)) << path << " includes " << header;
      }
    }
  }
}

// With unique names, an editor finds the right file: DragonCards.cpp, not one of three Cards.cpp.
TEST(IncludeOrder, FileNamesAreUnique) {
  std::map<std::string, std::string> pathsByName;
  for (const std::string& path : sourceFiles()) {
    const std::string name = std::filesystem::path(path).filename();
    const auto [found, isNew] = pathsByName.emplace(name, path);
    EXPECT_TRUE(isNew || name == "main.cpp") << path << " has the same name as " << found->second;
  }
}
