#include "engine/file/FolderLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>
#include <stdexcept>

// If the folder can't be created or locked, as on some network disks, it is used without a lock.
// Programs that are started from here, such as a browser, don't inherit the lock.
FolderLock::FolderLock(const std::string& folder) {
  std::error_code ignored;
  std::filesystem::create_directories(folder, ignored);
  folderHandle_ = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (flock(folderHandle_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
  close(folderHandle_);
  throw std::runtime_error("游戏已经在运行，请先关闭它。\n游戏文件夹：" + folder);
}

FolderLock::~FolderLock() {
  if (folderHandle_ >= 0) close(folderHandle_);
}
