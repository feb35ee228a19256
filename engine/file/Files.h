// Reads and writes files. Reading searches the writable folder and then the search paths in their
// order, so an updated file has priority over the packaged one. Files are only written and removed
// below the writable folder.
#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Value.h"

class Files {
 public:
  explicit Files(std::string writableFolder);

  const std::string& writableFolder() const { return writableFolder_; }
  void setSearchPaths(const std::vector<std::string>& folders);
  void addSearchPath(const std::string& folder, bool atFront = false);
  // Absolute, ending with "/"
  const std::vector<std::string>& searchPaths() const { return searchPaths_; }

  // The full path of the first copy that exists, or "".
  std::string find(std::string_view path) const;
  bool exists(std::string_view path) const { return !find(path).empty(); }
  // Returns nothing if the file doesn't exist. If it can't be read, also logs an error.
  std::optional<std::string> read(std::string_view path) const;

  // write() and copy() first create a temporary file and then rename it, so that the file is never
  // incomplete. Missing folders are created. These functions return false if they fail.
  bool write(std::string_view path, std::string_view bytes);
  bool append(std::string_view path, std::string_view bytes);
  bool copy(std::string_view from, std::string_view to);
  bool remove(std::string_view path);  // a file
  // Removes a folder with everything in it, but never the writable folder itself.
  bool removeFolder(std::string_view path);
  bool makeFolder(std::string_view path);
  std::vector<std::string> list(std::string_view folder) const;  // full paths of all files below it
  int64_t size(std::string_view path) const;                     // 0 when there is none

  // Returns null if the file doesn't exist. If it isn't valid JSON, also logs an error with its
  // path and line.
  Value readJson(std::string_view path) const;
  bool writeJson(std::string_view path, const Value& value);

  // The path that write() uses. Returns "" and logs an error if it isn't below the writable folder.
  std::string writableFullPath(std::string_view path) const;

 private:
  const std::vector<std::string>& searchPathsFor(std::string_view folder) const;
  void renameDamagedFile(const std::string& fullPath) const;

  std::string writableFolder_;
  std::vector<std::string> searchPaths_;
  mutable std::set<std::string> unreadableFiles_;  // write() renames them first
  // The places in which each requested folder may be. Only the content of the writable folder
  // changes while the program runs, so that is always one of them.
  mutable std::map<std::string, std::vector<std::string>, std::less<>> searchPathsByFolder_;
};

Files& files();
