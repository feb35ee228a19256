// The parts of the program lie on floors, each built of those below it. An include that runs up
// ties a knot that nobody finds the end of later.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>

TEST(Floors, NoIncludeRunsUp) {
  const std::vector<std::string> floors{"Service.h", "config", "public", "sdk",    "App.h",
                                        "upgrade",   "game",   "hall2",  "kelpora"};
  const auto floor = [&](std::string path) {  // what is not listed, like App.cpp, lies on top
    path = path.substr(path.find("module/") + 7);
    return std::ranges::find(floors, path.substr(0, path.find_first_of("/\""))) - floors.begin();
  };
  for (const auto& file : std::filesystem::recursive_directory_iterator("module")) {
    if (!file.is_regular_file()) continue;
    std::ifstream lines(file.path());
    for (std::string line; std::getline(lines, line);)
      if (line.starts_with("#include \"module/") && floor(line) > floor(file.path()))
        ADD_FAILURE() << file.path() << " uses " << line;
  }
}

// So that whoever asks an editor for DragonCards.cpp gets it, and not one of three Cards.cpp.
TEST(Floors, EveryFileHasANameOfItsOwn) {
  std::map<std::string, std::filesystem::path> known{{"main.cpp", "each program"}};
  for (const char* folder : {"bench", "engine", "host", "module", "peer", "src", "test"})
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
      const auto& path = file.path();
      if (path.extension() != ".cpp" && path.extension() != ".h") continue;
      const auto [first, isNew] = known.emplace(path.filename(), path);
      EXPECT_TRUE(isNew || path.filename() == "main.cpp") << path << " and " << first->second;
    }
}
