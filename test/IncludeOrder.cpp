// Folders are layers. A file may include only headers from its own layer and lower ones. Including
// a header from a higher layer creates a circular dependency.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>

// From lowest to highest. Anything else, like App.cpp, is in the highest layer.
static const std::map<std::string, std::vector<std::string>> kLayersByFolder{
    {"engine/",
     {"core", "file", "codec", "net", "sound", "draw", "node", "scene", "ui", "layout", "Engine.h",
      "walk"}},
    {"module/",
     {"Service.h", "config", "public", "sdk", "App.h", "upgrade", "game", "hall2", "kelpora"}},
    {"module/sdk/",
     {"ui", "Message.h", "util", "network", "VQSDK.h", "pb", "stores", "scenestack"}},
    {"module/hall2/script/", {"data", "Hall.h", "managers", "component", "pb", "views"}},
    {"module/kelpora/script/",
     {"data", "utils", "Kelpora.h", "room", "fish", "guns", "wins", "catches", "weapons", "guides",
      "bonus", "offers", "hud", "tasks", "zones", "selection", "unopened"}},
    {"peer/", {"net", "server", "lobby", "room"}},
};

TEST(IncludeOrder, FilesIncludeOnlyTheirLayerAndLowerOnes) {
  for (const auto& [folder, layers] : kLayersByFolder) {
    const auto layerOf = [&](std::string path) {
      path = path.substr(path.find(folder) + folder.size());
      return std::ranges::find(layers, path.substr(0, path.find_first_of("/\""))) - layers.begin();
    };
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
      if (!file.is_regular_file()) continue;
      std::ifstream lines(file.path());
      for (std::string line; std::getline(lines, line);)
        if (line.starts_with("#include \"" + folder) && layerOf(line) > layerOf(file.path()))
          ADD_FAILURE() << file.path() << " includes a header of a higher layer: " << line;
    }
  }
}

// With unique names, an editor finds the right file: DragonCards.cpp, not one of three Cards.cpp.
TEST(IncludeOrder, FileNamesAreUnique) {
  std::map<std::string, std::filesystem::path> pathsByName{{"main.cpp", "each program"}};
  for (const char* folder : {"bench", "engine", "host", "module", "peer", "src", "test"})
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
      const auto& path = file.path();
      if (path.extension() != ".cpp" && path.extension() != ".h") continue;
      const auto [found, isNew] = pathsByName.emplace(path.filename(), path);
      EXPECT_TRUE(isNew || path.filename() == "main.cpp")
          << path << " has the same name as " << found->second;
    }
}
