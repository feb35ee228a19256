/*
 * Packs small archives with libzip, unpacks them with the engine and compares the files that are
 * left on disk. The helpers of the fixture share one archive, new.zip in the test folder, so pack
 * has to run before unpacking. Unpacking reports through a callback while the scheduler runs,
 * which is why the tests wait instead of reading the result at once. A good archive is merged into
 * an existing folder, while a bad one must leave that folder as it was.
 */
#include <sys/stat.h>
#include <zip.h>

#include "engine/core/Scheduler.h"
#include "engine/file/Archive.h"
#include "test/EngineFixture.h"

namespace {

class Owner : public Object {};

class FileArchive : public EngineFixture {
 protected:
  struct Entry {
    std::string name, bytes;
    // The mode holds the file type as well as the permissions. With S_IFLNK the entry is a
    // symbolic link and its bytes are the target.
    uint32_t mode = S_IFREG | 0644;
  };
  void pack(const std::vector<Entry>& entries) {
    // ZIP_CREATE also opens an archive that exists, so entries of the previous one would otherwise
    // stay in it.
    files().remove("new.zip");
    zip_t* zip = zip_open((testFolder + "new.zip").c_str(), ZIP_CREATE, nullptr);
    for (const Entry& entry : entries) {
      // The last argument leaves the buffer with the caller. libzip reads it only in zip_close, so
      // the entries must live until then.
      auto* source = zip_source_buffer(zip, entry.bytes.data(), entry.bytes.size(), 0);
      const auto index = zip_file_add(zip, entry.name.c_str(), source, 0);
      // Without compression the content stands in the archive as it is, so a test can find and
      // change it there.
      zip_set_file_compression(zip, uint64_t(index), ZIP_CM_STORE, 0);
      // Unix modes belong in the upper 16 bits of the external attributes.
      zip_file_set_external_attributes(zip, uint64_t(index), 0, ZIP_OPSYS_UNIX, entry.mode << 16);
    }
    ASSERT_EQ(zip_close(zip), 0);
  }
  // Returns the error message, or "" if it succeeded.
  std::string unpackInto(const std::string& target) {
    std::string result = "The callback was not called.";
    bool done = false;
    unpack("new.zip", target, nullptr, [&](const std::string& failure) {
      result = failure;
      done = true;
    });
    EXPECT_TRUE(waitUntil([&] { return done; }));
    return result;
  }
};

TEST_F(FileArchive, CreatesFolderAndThenUpdatesIt) {
  pack({{"res/a.json", "1"}, {"res/sub/b.json", std::string(200'000, 'b')}, {"main", ""}});
  std::string steps;
  bool done = false;
  // Only an empty failure text sets done, so a failed unpacking shows up as a wait that runs out.
  unpack(
      "new.zip", "update/", nullptr, [&](const std::string& failure) { done = failure.empty(); },
      [&](int files, int total) { steps = std::to_string(files) + "/" + std::to_string(total); });
  ASSERT_TRUE(waitUntil([&] { return done; }));
  EXPECT_EQ(steps, "3/3");
  EXPECT_EQ(files().size("update/res/sub/b.json"), 200'000);

  // This archive lacks main and b.json. Both must survive, as an update adds and replaces files
  // but deletes none.
  pack({{"res/a.json", "2"}, {"res/new/c.json", "3"}});
  EXPECT_EQ(unpackInto("update"), "");
  EXPECT_EQ(files().read("update/res/a.json"), "2");
  EXPECT_EQ(files().read("update/res/new/c.json"), "3");
  EXPECT_EQ(files().read("update/main"), "");
  // The five are a.json, b.json, c.json, main and new.zip itself.
  EXPECT_EQ(files().list("").size(), 5u) << "Temporary files must be deleted.";
}

TEST_F(FileArchive, InvalidArchiveChangesNothing) {
  files().write("update/a", "old");
  // Errors of earlier steps are taken first, so that the later check sees only those of this
  // archive. The two files are update/a and new.zip.
  const auto untouched = [&](const std::string& why) {
    SCOPED_TRACE(why);
    takeErrors();
    EXPECT_NE(unpackInto("update"), "");
    EXPECT_NE(takeErrors(), "");
    EXPECT_EQ(files().read("update/a"), "old");
    EXPECT_EQ(files().list("").size(), 2u);
    EXPECT_FALSE(std::filesystem::exists(testFolder + "../evil"));
  };
  // A valid new version of "a" precedes each bad entry, so unpacking that stops halfway would be
  // noticed by its content.
  for (const Entry& bad : std::vector<Entry>{{"../evil", "x"},
                                             {"sub/../../evil", "x"},
                                             {"..\\evil", "x"},
                                             {"/tmp/evil", "x"},
                                             {"link", "/etc/passwd", S_IFLNK | 0777},
                                             {"a/b", "a is a file there"}}) {
    pack({{"a", "new"}, bad});
    untouched(bad.name);
  }
  pack({{"a", "new"}, {"b", "wrong sum"}});
  std::string bytes = *files().read("new.zip");
  // The replacement has the same length, so all offsets stay right and only the checksum of the
  // entry fails.
  files().write("new.zip", bytes.replace(bytes.find("wrong"), 5, "WRONG"));
  untouched("a changed byte");
  // A zip file has its directory at the end, so the first half has lost it.
  files().write("new.zip", bytes.substr(0, bytes.size() / 2));
  untouched("half an archive");
  EXPECT_NE(unpackInto("new"), "");
  EXPECT_FALSE(files().exists("new")) << "An incomplete folder must not appear.";
  EXPECT_NE(unpackInto("../update"), "");
  takeErrors();
}

TEST_F(FileArchive, CallbackIsDroppedWithItsOwner) {
  pack({{"a", "1"}});
  auto owner = make<Owner>();
  unpack("new.zip", "update", owner.get(),
         [](const std::string&) { FAIL() << "The owner of this callback is deleted."; });
  // The owner goes before any frame has run, so the result arrives when nobody may receive it. No
  // timer may stay behind either.
  owner = nullptr;
  runFor(0.1);
  EXPECT_EQ(scheduler().timerCount(), 0u);
}

}  // namespace
