// Files by name. Reading looks in the writable folder, and then through the search paths in order:
// an updated copy wins over the packaged one. Whatever is written or removed is below the writable
// folder; a path that leads out of it is refused.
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
  explicit Files(std::string writablePath);

  const std::string& writablePath() const { return writable_; }
  void setSearchPaths(const std::vector<std::string>& folders);
  void addSearchPath(const std::string& folder, bool front = false);
  const std::vector<std::string>& searchPaths() const { return searchPaths_; }  // whole, with a "/"

  // The full path of the first copy that exists, or "".
  std::string find(std::string_view path) const;
  bool exists(std::string_view path) const { return !find(path).empty(); }
  // Nothing when there is no such file; nothing and a logged error when it can't be read.
  std::optional<std::string> read(std::string_view path) const;

  // Through a temporary file and a rename; missing folders are made. False when it did not work.
  bool write(std::string_view path, std::string_view bytes);
  bool append(std::string_view path, std::string_view bytes);
  bool copy(std::string_view from, std::string_view to);
  bool remove(std::string_view path);  // a file
  bool removeFolder(
      std::string_view path);  // with everything in it; never the writable folder itself
  bool makeFolder(std::string_view path);
  std::vector<std::string> list(std::string_view folder) const;  // full paths of all files below it
  int64_t size(std::string_view path) const;                     // 0 when there is none

  // Null when the file is missing; null and a logged error with path and line when it does not
  // parse.
  Value readJson(std::string_view path) const;
  bool writeJson(std::string_view path, const Value& value);

  // Where write() would put it; "" and a logged error for a path that leads out.
  std::string writableName(std::string_view path) const;

 private:
  const std::vector<std::string>& placesOf(std::string_view folder) const;
  void setAside(const std::string& full) const;

  std::string writable_;
  std::vector<std::string> searchPaths_;
  mutable std::set<std::string> unread_;  // they could not be read: nobody knows what is in them
  // For each folder that was asked for, where it may be. Only what lies below the writable folder
  // changes while the program runs, so that is always among them.
  mutable std::map<std::string, std::vector<std::string>, std::less<>> places_;
};

Files& files();
