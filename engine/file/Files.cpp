#include "engine/file/Files.h"

#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "engine/core/Log.h"
#include "engine/file/Json.h"

namespace fs = std::filesystem;

namespace {
std::string asFolder(const std::string& path) {
  std::string folder = fs::absolute(path).lexically_normal();
  return folder.ends_with('/') ? folder : folder + '/';
}

std::string_view folderOf(std::string_view path) { return path.substr(0, path.rfind('/') + 1); }

bool isThere(const std::string& path) { return access(path.c_str(), F_OK) == 0; }

// Other users must not be able to read the player's files.
bool writeAll(const std::string& path, std::string_view bytes, std::ios::openmode mode) {
  std::ofstream file(path, std::ios::binary | mode);
  if (!file) return false;  // a folder may have this name; its permissions must not change
  std::error_code ignored;
  fs::permissions(path, fs::perms::owner_read | fs::perms::owner_write, ignored);
  file.write(bytes.data(), std::streamsize(bytes.size()));
  file.close();
  return !file.fail();
}
}  // namespace

Files::Files(std::string writablePath) : writable_(asFolder(writablePath)) { makeFolder(""); }

void Files::setSearchPaths(const std::vector<std::string>& folders) {
  searchPaths_.clear();
  places_.clear();
  for (const std::string& folder : folders) addSearchPath(folder);
}

void Files::addSearchPath(const std::string& folder, bool front) {
  places_.clear();
  searchPaths_.insert(front ? searchPaths_.begin() : searchPaths_.end(), asFolder(folder));
}

const std::vector<std::string>& Files::placesOf(std::string_view folder) const {
  const auto known = places_.find(folder);
  if (known != places_.end()) return known->second;
  auto& places = places_[std::string(folder)] = {writable_};
  for (const std::string& place : searchPaths_)
    if (place.starts_with(writable_) || isThere(place + std::string(folder)))
      places.push_back(place);
  return places;
}

std::string Files::find(std::string_view path) const {
  if (path.starts_with('/')) return isThere(std::string(path)) ? std::string(path) : "";
  if (path.empty()) return "";
  std::string full;
  for (const std::string& place : placesOf(folderOf(path)))
    if (isThere(full.assign(place).append(path))) return full;
  return "";
}

std::optional<std::string> Files::read(std::string_view path) const {
  const std::string full = find(path);
  std::error_code error;
  const auto size = fs::file_size(full, error);
  if (error) return {};  // also for a folder
  std::string bytes(size, '\0');
  std::ifstream file(full, std::ios::binary);
  if (file.read(bytes.data(), std::streamsize(size))) {
    unread_.erase(full);
    return bytes;
  }
  logError("cannot read %s", full.c_str());
  unread_.insert(full);
  return {};
}

// Renames a damaged file, so that the next write doesn't replace it and it can still be repaired.
void Files::setAside(const std::string& full) const {
  std::error_code error;
  if (full.starts_with(writable_)) fs::rename(full, full + ".broken", error);
}

std::string Files::writableName(std::string_view path) const {
  const std::string full = (fs::path(writable_) / path).lexically_normal();
  if (full.starts_with(writable_) && full.find('\0') == full.npos) return full;
  logError("not below the writable folder: %s", full.c_str());
  return "";
}

bool Files::makeFolder(std::string_view path) {
  std::error_code error;
  const std::string full = writableName(path);
  if (full.empty()) return false;
  fs::create_directories(full, error);
  return fs::is_directory(full, error);
}

bool Files::write(std::string_view path, std::string_view bytes) {
  const std::string full = writableName(path), part = full + ".part";
  if (full.empty() || !makeFolder(folderOf(full))) return false;
  std::error_code error;
  const bool whole = writeAll(part, bytes, std::ios::trunc);
  if (whole && unread_.erase(full)) setAside(full);
  if (whole) fs::rename(part, full, error);
  if (whole && !error) return true;
  logError("cannot write %s", full.c_str());
  fs::remove(part, error);
  return false;
}

bool Files::append(std::string_view path, std::string_view bytes) {
  const std::string full = writableName(path);
  return !full.empty() && makeFolder(folderOf(full)) && writeAll(full, bytes, std::ios::app);
}

bool Files::copy(std::string_view from, std::string_view to) {
  const auto bytes = read(from);
  return bytes && write(to, *bytes);
}

bool Files::remove(std::string_view path) {
  std::error_code error;
  const std::string full = writableName(path);
  return !full.empty() && !fs::is_directory(full, error) && fs::remove(full, error);
}

bool Files::removeFolder(std::string_view path) {
  std::error_code error;
  const std::string full = writableName(path);
  return !full.empty() && full != writable_ && fs::remove_all(full, error) > 0 && !error;
}

std::vector<std::string> Files::list(std::string_view folder) const {
  std::vector<std::string> paths;
  std::error_code error;
  fs::recursive_directory_iterator entry(folder.empty() ? writable_ : find(folder), error), end;
  for (; entry != end; entry.increment(error))
    if (entry->is_regular_file(error)) paths.push_back(entry->path());
  std::ranges::sort(paths);
  return paths;
}

int64_t Files::size(std::string_view path) const {
  std::error_code error;
  const auto size = fs::file_size(find(path), error);
  return error ? 0 : int64_t(size);
}

Value Files::readJson(std::string_view path) const {
  const auto text = read(path);
  if (!text) return {};
  const std::string full = find(path);
  Value value = parseJson(*text, full);
  if (value.isNull()) setAside(full);
  return value;
}

bool Files::writeJson(std::string_view path, const Value& value) {
  return write(path, toJson(value));
}
