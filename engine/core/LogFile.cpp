#include "engine/core/LogFile.h"

#include <ctime>
#include <filesystem>
#include <fstream>
#include <iomanip>

namespace fs = std::filesystem;

namespace {
constexpr size_t kMost = 256 * 1024, kLongest = 4000;  // bytes, of the file and of a line

fs::path file;
}  // namespace

void setLogFile(const std::string& path) {
  std::error_code ignored;
  file = path;
  fs::create_directories(file.parent_path(), ignored);
}

void writeLogFile(const std::string& line) {
  if (file.empty()) return;
  std::error_code error;
  const auto size = fs::file_size(file, error);
  if (!error && size > kMost) fs::rename(file, file.string() + ".old", error);
  const std::time_t now = std::time(nullptr);
  std::ofstream(file, std::ios::app)
      << std::put_time(std::localtime(&now), "%F %T ") << line.substr(0, kLongest) << '\n';
}
