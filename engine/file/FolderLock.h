// A folder that one program at a time may write to. The lock goes with the program, however that
// ends, and leaves nothing behind.
#pragma once

#include <string>

class FolderLock {
 public:
  explicit FolderLock(const std::string& folder);  // made when missing; throws when it is in use
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;

 private:
  int folder_;
};
