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
// Unpacks one archive on a worker thread.
class Unpacking {
 public:
  Unpacking(std::string archive, fs::path temporaryFolder, fs::path target,
            std::string_view lastFile, UnpackCheck check)
      : archive_(std::move(archive)),
        lastFile_(lastFile),
        check_(std::move(check)),
        temporaryFolder_(std::move(temporaryFolder)),
        target_((target / "").parent_path()) {
    worker_ = startWork([this](const std::stop_token& stop) { run(stop); });
  }

  void cancel() { worker_.request_stop(); }

  std::atomic<int> files = 0, total = 0;
  std::atomic<bool> isFinished = false;
  std::string failure;  // valid when finished

  TimerId timer = 0;  // checks the progress in each frame
  int reportedFiles = 0;

 private:
  void run(const std::stop_token& stop) {
    std::error_code ignored;
    try {
      if (check_) check_();
      fs::remove_all(temporaryFolder_);
      fs::create_directories(temporaryFolder_);
      unpackAll(stop);
      syncToDisk();
      if (stop.stop_requested()) throw std::runtime_error("cancelled");
      moveToTarget();
    } catch (const std::exception& error) {
      failure = error.what();
    }
    fs::remove_all(temporaryFolder_, ignored);
    isFinished = true;
  }

  void unpackAll(const std::stop_token& stop) {
    int error = 0;
    const Handle<zip_t, zip_discard> zip(zip_open(archive_.c_str(), ZIP_RDONLY, &error));
    if (!zip) throw std::runtime_error(textf("not a valid zip archive (error %d)", error));
    total = int(zip_get_num_entries(zip.get(), 0));
    for (; files < total; ++files) unpackEntry(zip.get(), uint64_t(files), stop);
  }

  void unpackEntry(zip_t* zip, uint64_t index, const std::stop_token& stop) {
    const char* entryName = zip_get_name(zip, index, 0);
    uint8_t system = 0;
    uint32_t attributes = 0;
    zip_file_get_external_attributes(zip, index, 0, &system, &attributes);
    const fs::path name = replaceAll(entryName ? entryName : "", "\\", "/");
    if (name.empty() || name.is_absolute() || std::count(name.begin(), name.end(), "..") ||
        S_ISLNK(attributes >> 16))
      throw std::runtime_error("unsafe name or link in the archive: " + name.string());

    if (!name.has_filename()) return void(fs::create_directories(temporaryFolder_ / name));
    fs::create_directories((temporaryFolder_ / name).parent_path());
    const Handle<zip_file_t, zip_fclose> entry(zip_fopen_index(zip, index, 0));
    std::ofstream file(temporaryFolder_ / name, std::ios::binary);
    std::array<char, 65536> bytes;
    int64_t count = entry ? 1 : -1;
    while (file && count > 0) {
      if (stop.stop_requested()) throw std::runtime_error("cancelled");
      count = zip_fread(entry.get(), bytes.data(), bytes.size());
      file.write(bytes.data(), std::max<int64_t>(0, count));
    }
    file.close();
    if (count < 0 || !file) throw std::runtime_error("cannot unpack " + name.string());
  }

  // Writes everything to the disk before the files get their final names. So they are complete even
  // after a power cut.
  void syncToDisk() const {
    const int folder = open(temporaryFolder_.c_str(), O_RDONLY | O_CLOEXEC);
    const bool isSynced = folder >= 0 && syncfs(folder) == 0;
    close(folder);
    if (!isSynced) throw std::runtime_error("can't write the files to the disk");
  }

  void moveToTarget() {
    if (!fs::exists(target_)) {
      fs::create_directories(target_.parent_path());
      return fs::rename(temporaryFolder_, target_);
    }
    std::vector<fs::path> names;
    for (const auto& entry : fs::recursive_directory_iterator(temporaryFolder_)) {
      names.push_back(entry.path().lexically_relative(temporaryFolder_));
      const fs::path targetPath = target_ / names.back();
      if (fs::exists(targetPath) && fs::is_directory(targetPath) != entry.is_directory())
        throw std::runtime_error("a file and a folder are both named " + names.back().string());
    }
    std::ranges::stable_partition(
        names, [&](const fs::path& name) { return name.filename() != lastFile_; });
    for (const fs::path& name : names) {
      if (fs::is_directory(temporaryFolder_ / name))
        fs::create_directories(target_ / name);
      else
        fs::rename(temporaryFolder_ / name, target_ / name);
    }
  }

  const std::string archive_, lastFile_;
  const UnpackCheck check_;
  const fs::path temporaryFolder_, target_;
  std::jthread worker_;  // the last member: the thread ends before the others are deleted
};
}  // namespace

void unpack(std::string_view archive, std::string_view folder, const Object* owner, UnpackDone done,
            UnpackProgress progress, std::string_view lastFile, UnpackCheck check) {
  static int count = 0;
  const std::string target = files().writableName(folder);
  if (target.empty())
    return void(scheduler().after(owner, 0, [done] { done("outside the writable folder"); }));
  auto unpacking = std::make_shared<Unpacking>(
      files().find(archive), files().writableName(textf("unpack.%d.part", ++count)), target,
      lastFile, std::move(check));
  const auto checkProgress = [=, ownerCheck = AliveCheck(owner),
                              name = std::string(archive)](double) {
    const bool isFinished = unpacking->isFinished;
    if (isFinished) scheduler().cancel(unpacking->timer);
    if (!ownerCheck.alive()) return unpacking->cancel();  // it ends in the background
    if (const int files = unpacking->files;
        progress && files != std::exchange(unpacking->reportedFiles, files))
      progress(files, unpacking->total);
    if (!isFinished) return;
    if (!unpacking->failure.empty()) logError("%s: %s", name.c_str(), unpacking->failure.c_str());
    done(unpacking->failure);
  };
  unpacking->timer = scheduler().everyFrame(nullptr, checkProgress);
}
