// The parts of the program lie on floors, each built of those below it. An include that runs up
// ties a knot that nobody finds the end of later.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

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
