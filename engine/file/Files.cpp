/*
 * Reads files from the writable folder or the search paths, and changes files only below the
 * writable folder. Reading goes through find(), which prefers the writable folder, while the
 * methods that change files get their path from writableFullPath() and give up if it is empty.
 * read() remembers files it couldn't read, and write() then keeps the old file under another name
 * instead of replacing it.
 */
#include "engine/file/Files.h"

#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "engine/core/Log.h"
#include "engine/file/Json.h"

namespace fs = std::filesystem;

namespace {
// The slash at the end makes the comparisons with starts_with() match whole names: "/a/save/"
// isn't a prefix of "/a/saves/x".
std::string absoluteFolder(const std::string& path) {
  std::string folder = fs::absolute(path).lexically_normal();
  return folder.ends_with('/') ? folder : folder + '/';
}

// Keeps the slash: "a/b.png" gives "a/". Without a slash, npos + 1 is 0 and the result is empty.
std::string_view folderOf(std::string_view path) { return path.substr(0, path.rfind('/') + 1); }

bool pathExists(const std::string& path) { return access(path.c_str(), F_OK) == 0; }

// Other users must not be able to read the player's files.
bool writePrivateFile(const std::string& path, std::string_view bytes, std::ios::openmode mode) {
  std::ofstream file(path, std::ios::binary | mode);
  if (!file) return false;  // a folder may have this name; its permissions must not change
  std::error_code ignored;
  fs::permissions(path, fs::perms::owner_read | fs::perms::owner_write, ignored);
  file.write(bytes.data(), std::streamsize(bytes.size()));
  file.close();
  return !file.fail();
}
}  // namespace

Files::Files(std::string writableFolder) : writableFolder_(absoluteFolder(writableFolder)) {
  makeFolder("");
}

void Files::setSearchPaths(const std::vector<std::string>& folders) {
  searchPaths_.clear();
  searchPathsByFolder_.clear();
  for (const std::string& folder : folders) addSearchPath(folder);
}

// Even a folder added at the front comes after the writable folder, which searchPathsFor() puts
// first. The cached lists depend on the search paths, so they are discarded.
void Files::addSearchPath(const std::string& folder, bool atFront) {
  searchPathsByFolder_.clear();
  searchPaths_.insert(atFront ? searchPaths_.begin() : searchPaths_.end(), absoluteFolder(folder));
}

const std::vector<std::string>& Files::searchPathsFor(std::string_view folder) const {
  const auto found = searchPathsByFolder_.find(folder);
  if (found != searchPathsByFolder_.end()) return found->second;
  // Remembers which search paths have this folder, so that find() needn't try the others for each
  // file. Those below the writable folder are kept even without it, as it may be created later.
  // Elsewhere, a new folder is only noticed after the search paths change.
  auto& paths = searchPathsByFolder_[std::string(folder)] = {writableFolder_};
  for (const std::string& searchPath : searchPaths_)
    if (searchPath.starts_with(writableFolder_) || pathExists(searchPath + std::string(folder)))
      paths.push_back(searchPath);
  return paths;
}

std::string Files::find(std::string_view path) const {
  if (path.starts_with('/')) return pathExists(std::string(path)) ? std::string(path) : "";
  // Otherwise the writable folder itself would be found, since pathExists() also accepts folders.
  if (path.empty()) return "";
  std::string fullPath;
  for (const std::string& searchPath : searchPathsFor(folderOf(path)))
    if (pathExists(fullPath.assign(searchPath).append(path))) return fullPath;
  return "";
}

// A missing file gives no value and no log entry, whereas an empty file gives an empty string.
std::optional<std::string> Files::read(std::string_view path) const {
  const std::string fullPath = find(path);
  std::error_code error;
  const auto size = fs::file_size(fullPath, error);
  if (error) return {};  // also for a folder
  std::string bytes(size, '\0');
  std::ifstream file(fullPath, std::ios::binary);
  if (file.read(bytes.data(), std::streamsize(size))) {
    unreadableFiles_.erase(fullPath);
    return bytes;
  }
  logError("cannot read %s", fullPath.c_str());
  unreadableFiles_.insert(fullPath);
  return {};
}

// Renames a damaged file, so that the next write doesn't replace it and it can still be repaired.
void Files::renameDamagedFile(const std::string& fullPath) const {
  std::error_code error;
  // Files from other search paths keep their names. An earlier ".broken" file is replaced.
  if (fullPath.starts_with(writableFolder_)) fs::rename(fullPath, fullPath + ".broken", error);
}

std::string Files::writableFullPath(std::string_view path) const {
  // The path is normalized first, so "a/../../b" is recognized as outside. Joining with an
  // absolute path yields that path alone, so full paths below the writable folder work too, as
  // write() needs for makeFolder(). System calls would cut the path off at a null character.
  const std::string fullPath = (fs::path(writableFolder_) / path).lexically_normal();
  if (fullPath.starts_with(writableFolder_) && fullPath.find('\0') == fullPath.npos)
    return fullPath;
  logError("not below the writable folder: %s", fullPath.c_str());
  return "";
}

bool Files::makeFolder(std::string_view path) {
  std::error_code error;
  const std::string fullPath = writableFullPath(path);
  if (fullPath.empty()) return false;
  fs::create_directories(fullPath, error);
  // Checked separately, because create_directories() also returns false if the folder already
  // exists.
  return fs::is_directory(fullPath, error);
}

// The bytes go to a ".part" file, which then replaces the old one by a rename. So a failed write
// leaves the old content in place.
bool Files::write(std::string_view path, std::string_view bytes) {
  const std::string fullPath = writableFullPath(path), temporaryPath = fullPath + ".part";
  if (fullPath.empty() || !makeFolder(folderOf(fullPath))) return false;
  std::error_code error;
  const bool isWritten = writePrivateFile(temporaryPath, bytes, std::ios::trunc);
  // Only after the new bytes are written, so the old file isn't moved away for nothing.
  if (isWritten && unreadableFiles_.erase(fullPath)) renameDamagedFile(fullPath);
  if (isWritten) fs::rename(temporaryPath, fullPath, error);
  if (isWritten && !error) return true;
  logError("cannot write %s", fullPath.c_str());
  fs::remove(temporaryPath, error);
  return false;
}

bool Files::append(std::string_view path, std::string_view bytes) {
  const std::string fullPath = writableFullPath(path);
  return !fullPath.empty() && makeFolder(folderOf(fullPath)) &&
         writePrivateFile(fullPath, bytes, std::ios::app);
}

bool Files::copy(std::string_view from, std::string_view to) {
  const auto bytes = read(from);
  return bytes && write(to, *bytes);
}

bool Files::remove(std::string_view path) {
  std::error_code error;
  const std::string fullPath = writableFullPath(path);
  // fs::remove() would also delete an empty folder, so folders are excluded before. False if there
  // is no such file.
  return !fullPath.empty() && !fs::is_directory(fullPath, error) && fs::remove(fullPath, error);
}

bool Files::removeFolder(std::string_view path) {
  std::error_code error;
  const std::string fullPath = writableFullPath(path);
  // Paths such as "" or "a/.." lead to the writable folder itself, which must not be deleted. On
  // an error, remove_all() returns the largest number, so the count alone isn't enough.
  return !fullPath.empty() && fullPath != writableFolder_ && fs::remove_all(fullPath, error) > 0 &&
         !error;
}

std::vector<std::string> Files::list(std::string_view folder) const {
  std::vector<std::string> paths;
  std::error_code error;
  // If the folder isn't found, the iterator gets an empty path and equals end, so the list is
  // empty. Only the first match of find() is listed, not all search paths.
  fs::recursive_directory_iterator entry(folder.empty() ? writableFolder_ : find(folder), error),
      end;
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
  const std::string fullPath = find(path);
  Value value = parseJson(*text, fullPath);
  // The next read no longer finds the damaged file in the writable folder, and can use one from a
  // search path instead.
  if (value.isNull()) renameDamagedFile(fullPath);
  return value;
}

bool Files::writeJson(std::string_view path, const Value& value) {
  return write(path, toJson(value));
}
