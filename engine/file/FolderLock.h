// Locks a folder, so that only one program at a time writes to it. The lock ends with the program,
// even after a crash, and leaves no file.
#pragma once

#include <string>

class FolderLock {
 public:
  explicit FolderLock(const std::string& folder);  // creates the folder; throws if it is in use
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;

 private:
  int folderHandle_;
};
