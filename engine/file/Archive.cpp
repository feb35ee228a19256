/*
 * Unpacks a zip archive on a worker thread into a temporary folder, then moves the files to their
 * target. unpack() starts the thread and a timer that looks at its atomic counters in each frame,
 * so the callbacks run there and not on the worker. The worker reports the end by setting
 * isFinished after everything else, and only then is failure read.
 */
#include "engine/file/Archive.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zip.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <filesystem>
#include <fstream>
#include <stdexcept>

#include "engine/core/Handle.h"
#include "engine/core/Log.h"
#include "engine/core/Scheduler.h"
#include "engine/core/Text.h"
#include "engine/core/Work.h"
#include "engine/file/Files.h"

namespace fs = std::filesystem;

namespace {
// An entry without a readable name gives an empty path, which unpackEntry() rejects and
// filesInArchive() leaves out.
fs::path entryPathAt(zip_t* zip, uint64_t index) {
  const char* entryName = zip_get_name(zip, index, 0);
  return replaceAll(entryName ? entryName : "", "\\", "/");
}

// Unpacks one archive on a worker thread.
class Unpacking {
 public:
  // Appending "" and taking the parent removes a slash at the end: both "a/b" and "a/b/" become
  // "a/b". Otherwise parent_path() in moveToTarget() would return the folder itself. The thread
  // starts in the body, when all members are ready.
  Unpacking(std::string archivePath, fs::path temporaryFolder, fs::path targetFolder,
            std::string_view fileMovedLast, UnpackCheck checkArchive)
      : archivePath_(std::move(archivePath)),
        fileMovedLast_(fileMovedLast),
        checkArchive_(std::move(checkArchive)),
        temporaryFolder_(std::move(temporaryFolder)),
        targetFolder_((targetFolder / "").parent_path()) {
    worker_ = startWork([this](const std::stop_token& stop) { run(stop); });
  }

  // Only asks the thread to stop; it notices this between two blocks of data, or before the files
  // are moved.
  void cancel() { worker_.request_stop(); }

  std::atomic<int> unpackedFileCount = 0, totalFileCount = 0;
  std::atomic<bool> isFinished = false;
  std::string failure;  // valid when finished

  // This and the next field are used only by the progress check, so they needn't be atomic.
  TimerId timer = 0;  // checks the progress in each frame
  int reportedFileCount = 0;

 private:
  void run(const std::stop_token& stop) {
    std::error_code ignored;
    try {
      if (checkArchive_) checkArchive_();
      // The numbers of the temporary folders start again with each run of the program, so an
      // earlier run may have left files here.
      fs::remove_all(temporaryFolder_);
      fs::create_directories(temporaryFolder_);
      unpackAll(stop);
      syncToDisk();
      // The last chance to cancel. Once the move has begun, it isn't interrupted, so the target
      // doesn't get only some of the files because of a cancellation.
      if (stop.stop_requested()) throw std::runtime_error("cancelled");
      moveToTarget();
    } catch (const std::exception& error) {
      failure = error.what();
    }
    fs::remove_all(temporaryFolder_, ignored);
    // Must come last: it tells the other thread that failure no longer changes.
    isFinished = true;
  }

  void unpackAll(const std::stop_token& stop) {
    int error = 0;
    const Handle<zip_t, zip_discard> zip(zip_open(archivePath_.c_str(), ZIP_RDONLY, &error));
    if (!zip) throw std::runtime_error(textf("not a valid zip archive (error %d)", error));
    totalFileCount = int(zip_get_num_entries(zip.get(), 0));
    // The counter is also the index of the entry, and only goes up when that entry is complete.
    // Folders count too.
    for (; unpackedFileCount < totalFileCount; ++unpackedFileCount)
      unpackEntry(zip.get(), uint64_t(unpackedFileCount), stop);
  }

  void unpackEntry(zip_t* zip, uint64_t index, const std::stop_token& stop) {
    uint8_t operatingSystem = 0;
    uint32_t attributes = 0;
    zip_file_get_external_attributes(zip, index, 0, &operatingSystem, &attributes);
    const fs::path entryPath = entryPathAt(zip, index);
    // Compares whole parts of the path: "a/../b" is rejected, but "a..b" isn't. The upper 16 bits
    // of the attributes hold the Unix file mode, for example 0xa1ff for a link. Later entries
    // could be written through a link to a place outside the folder.
    if (entryPath.empty() || entryPath.is_absolute() ||
        std::count(entryPath.begin(), entryPath.end(), "..") || S_ISLNK(attributes >> 16))
      throw std::runtime_error("unsafe name or link in the archive: " + entryPath.string());

    // Names of folders end with a slash, so they have no filename.
    if (!entryPath.has_filename())
      return void(fs::create_directories(temporaryFolder_ / entryPath));
    // An archive may contain a file without an entry for its folder.
    fs::create_directories((temporaryFolder_ / entryPath).parent_path());
    const Handle<zip_file_t, zip_fclose> entry(zip_fopen_index(zip, index, 0));
    std::ofstream file(temporaryFolder_ / entryPath, std::ios::binary);
    std::array<char, 65536> buffer;
    // 1 lets the loop start, and -1 skips it if the entry can't be opened, which leads to the
    // error below. Afterwards 0 means the end and a negative number a read error.
    int64_t byteCount = entry ? 1 : -1;
    while (file && byteCount > 0) {
      if (stop.stop_requested()) throw std::runtime_error("cancelled");
      byteCount = zip_fread(entry.get(), buffer.data(), buffer.size());
      file.write(buffer.data(), std::max<int64_t>(0, byteCount));
    }
    // Closing writes the rest of the buffer, so a full disk may only show up here. Hence the check
    // comes afterwards.
    file.close();
    if (byteCount < 0 || !file) throw std::runtime_error("cannot unpack " + entryPath.string());
  }

  // Writes everything to the disk before the files get their final names. So they are complete even
  // after a power cut.
  void syncToDisk() const {
    // syncfs() flushes the whole file system that contains this folder, so one call covers all the
    // files.
    const int folderHandle = open(temporaryFolder_.c_str(), O_RDONLY | O_CLOEXEC);
    const bool isSynced = folderHandle >= 0 && syncfs(folderHandle) == 0;
    close(folderHandle);
    if (!isSynced) throw std::runtime_error("can't write the files to the disk");
  }

  void moveToTarget() {
    if (!fs::exists(targetFolder_)) {
      fs::create_directories(targetFolder_.parent_path());
      // A single rename, so the new folder appears with all its files or not at all.
      return fs::rename(temporaryFolder_, targetFolder_);
    }
    std::vector<fs::path> relativePaths;
    // Looks for conflicts in all paths before anything is moved, so that a conflict leaves the
    // target unchanged.
    for (const auto& entry : fs::recursive_directory_iterator(temporaryFolder_)) {
      relativePaths.push_back(entry.path().lexically_relative(temporaryFolder_));
      const fs::path targetPath = targetFolder_ / relativePaths.back();
      if (fs::exists(targetPath) && fs::is_directory(targetPath) != entry.is_directory())
        throw std::runtime_error("a file and a folder are both named " +
                                 relativePaths.back().string());
    }
    // A stable partition keeps folders ahead of their contents. With "list" as the last file,
    // "list", "a", "a/b" becomes "a", "a/b", "list".
    std::ranges::stable_partition(relativePaths, [&](const fs::path& relativePath) {
      return relativePath.filename() != fileMovedLast_;
    });
    for (const fs::path& relativePath : relativePaths) {
      if (fs::is_directory(temporaryFolder_ / relativePath))
        fs::create_directories(targetFolder_ / relativePath);
      else
        fs::rename(temporaryFolder_ / relativePath, targetFolder_ / relativePath);
    }
  }

  const std::string archivePath_, fileMovedLast_;
  const UnpackCheck checkArchive_;
  const fs::path temporaryFolder_, targetFolder_;
  std::jthread worker_;  // the last member: the thread ends before the others are deleted
};
}  // namespace

void unpack(std::string_view archivePath, std::string_view folder, const Object* owner,
            UnpackDone done, UnpackProgress onProgress, std::string_view fileMovedLast,
            UnpackCheck checkArchive) {
  // Gives each call its own temporary folder, so several archives can be unpacked at once.
  static int unpackCount = 0;
  const std::string targetFolder = files().writableFullPath(folder);
  if (targetFolder.empty())
    return void(scheduler().after(owner, 0, [done] { done("outside the writable folder"); }));
  auto unpacking = std::make_shared<Unpacking>(
      files().find(archivePath), files().writableFullPath(textf("temp/unpack/%d", ++unpackCount)),
      targetFolder, fileMovedLast, std::move(checkArchive));
  const auto checkProgress = [=, ownerCheck = AliveCheck(owner),
                              archiveName = std::string(archivePath)](double) {
    // Read before the counters: if it is true, they are final, and the last progress is reported
    // before done().
    const bool isFinished = unpacking->isFinished;
    if (isFinished) scheduler().cancel(unpacking->timer);
    if (!ownerCheck.isAlive()) return unpacking->cancel();  // it ends in the background
    if (const int unpackedFileCount = unpacking->unpackedFileCount;
        onProgress &&
        unpackedFileCount != std::exchange(unpacking->reportedFileCount, unpackedFileCount))
      onProgress(unpackedFileCount, unpacking->totalFileCount);
    if (!isFinished) return;
    if (!unpacking->failure.empty())
      logError("%s: %s", archiveName.c_str(), unpacking->failure.c_str());
    done(unpacking->failure);
  };
  // The timer has no owner, since it has to go on until the thread ends, even if the owner is
  // deleted. Its function keeps the Unpacking alive; letting go of it earlier would block the
  // frame until the thread is joined.
  unpacking->timer = scheduler().everyFrame(nullptr, checkProgress);
}

std::vector<std::string> filesInArchive(const std::string& archivePath) {
  const Handle<zip_t, zip_discard> zip(zip_open(archivePath.c_str(), ZIP_RDONLY, nullptr));
  std::vector<std::string> filePaths;
  for (int64_t i = 0; zip && i < zip_get_num_entries(zip.get(), 0); ++i)
    if (const fs::path path = entryPathAt(zip.get(), uint64_t(i)); path.has_filename())
      filePaths.push_back(path.lexically_normal());
  return filePaths;
}
