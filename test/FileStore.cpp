/*
 * Tests how the engine keeps data on disk: plain files, settings, the folder lock and the log,
 * besides the JSON and XML parsers. The FileStore tests work in the folder of the engine fixture,
 * and a new UserDefault object stands for a restart of the program. Reported errors collect until
 * takeErrors returns and clears them, so a test takes them before it checks that the next step
 * reports nothing. Damaged files must be set aside under another name and not lost.
 */
#include <sys/resource.h>

#include <csignal>
#include <regex>

#include "engine/core/LogFile.h"
#include "engine/file/FolderLock.h"
#include "engine/file/Json.h"
#include "engine/file/UserDefault.h"
#include "engine/file/Xml.h"
#include "test/EngineFixture.h"

namespace {

class FileStore : public EngineFixture {};

TEST_F(FileStore, UpdatedFilesHavePriority) {
  files().write("packaged/a.txt", "old");
  files().write("packaged/b.txt", "only here");
  files().write("update/a.txt", "new");
  files().setSearchPaths({testFolder + "packaged"});
  // With true the folder is searched before those already set, so its a.txt hides the packaged
  // one.
  files().addSearchPath(testFolder + "update/", true);
  EXPECT_EQ(files().read("a.txt"), "new");
  EXPECT_EQ(files().read("b.txt"), "only here");
  // A path that starts at the test folder is found as well, which reaches the hidden old version.
  EXPECT_EQ(files().read("packaged/a.txt"), "old");
  EXPECT_FALSE(files().read("c.txt"));
  EXPECT_FALSE(files().read("update"));
  EXPECT_EQ(files().size("b.txt"), 9);
  // The rename bypasses files(), so a remembered place of either name would now be wrong. b.txt
  // must come from the update and a.txt from the package again.
  std::filesystem::rename(testFolder + "update/a.txt",
                          testFolder + "update/b.txt");  // as unpacking does
  EXPECT_EQ(files().read("b.txt"), "new");
  EXPECT_EQ(files().read("a.txt"), "old");
}

TEST_F(FileStore, WritesOnlyInsideItsFolder) {
  // The length is given because the text starts with a zero byte, where a C string would end.
  EXPECT_TRUE(files().write("a/b/one", std::string("\0x", 2)));
  EXPECT_TRUE(files().append("a/b/one", "y"));
  EXPECT_TRUE(files().copy("a/b/one", "a/two"));
  // Emptying the copy must not touch the original, as it would if both names shared one file.
  EXPECT_TRUE(files().write("a/two", ""));
  EXPECT_EQ(files().read("a/b/one"), std::string("\0xy", 3));
  EXPECT_EQ(files().read("a/two"), "");
  EXPECT_EQ(files().list("a"), (std::vector{testFolder + "a/b/one", testFolder + "a/two"}));
  EXPECT_FALSE(files().remove("a")) << "This is a folder.";
  EXPECT_TRUE(files().remove("a/two"));
  EXPECT_TRUE(files().removeFolder("a/"));
  EXPECT_TRUE(files().list("").empty());
  takeErrors();

  EXPECT_FALSE(files().removeFolder(""));
  // This path leads back to the test folder itself, which must not be deleted.
  EXPECT_FALSE(files().removeFolder("x/.."));
  EXPECT_TRUE(std::filesystem::exists(testFolder));
  // Eight bytes with a zero in the seventh place. A system call would stop there and see "sub/..",
  // so the path must be refused as a whole.
  const std::string nul("sub/..\0x", 8);
  for (const std::string& path : {std::string("../out"), std::string("/tmp/out"),
                                  std::string("a/../../out"), "../" + testFolder, nul}) {
    EXPECT_FALSE(files().write(path, "x")) << path;
    EXPECT_FALSE(files().removeFolder(path)) << path;
    EXPECT_NE(takeErrors(), "") << path;
  }
}

TEST_F(FileStore, InvalidJsonFileIsRenamed) {
  files().write("task.json", "{\"a\": 1,\n \"b\": }");
  EXPECT_TRUE(files().readJson("task.json").isNull());
  // The position is that of the closing brace, the seventh character of the second line, where a
  // value should stand.
  EXPECT_EQ(takeErrors(), testFolder + "task.json:2:7: not valid JSON\n");
  EXPECT_FALSE(files().exists("task.json"));
  EXPECT_EQ(files().size("task.json.broken"), 16);
  EXPECT_TRUE(files().readJson("task.json").isNull());
  EXPECT_EQ(takeErrors(), "") << "a missing file is no error";
}

TEST_F(FileStore, SettingsSurviveRestartAndBrokenFile) {
  {
    UserDefault settings;
    EXPECT_EQ(settings.getInteger("gold", 5), 5);
    // Zero and false are stored values. The defaults 5 and true below would show if they were
    // taken for missing ones.
    settings.set("gold", 0);
    settings.set("sound", false);
    settings.set("install_id", "12345678901234");
    settings.set("gone", 1);
    settings.remove("gone");
  }
  {
    UserDefault settings;
    EXPECT_EQ(settings.getInteger("gold", 5), 0);
    EXPECT_FALSE(settings.getBool("sound", true));
    EXPECT_EQ(settings.getString("install_id"), "12345678901234");
    EXPECT_EQ(settings.getString("gone", "yes"), "yes");
  }
  files().write("UserDefault.json", "{\"gold\": 7");
  {
    // Its destructor runs here, too, but nothing was set, so it must not write a file.
    UserDefault settings;
  }
  EXPECT_NE(takeErrors(), "");
  EXPECT_FALSE(files().exists("UserDefault.json")) << "It must not be replaced by an empty file.";
  EXPECT_EQ(files().read("UserDefault.json.broken"), "{\"gold\": 7");
}

TEST_F(FileStore, UnreadableSettingsAreKept) {
  files().write("UserDefault.json", "{\"gold\": 7}");
  files().read("UserDefault.json");  // the sanitizer opens a file of its own when this runs first
  rlimit usual;
  getrlimit(RLIMIT_NOFILE, &usual);
  // With a soft limit of zero no further file can be opened, while those already open keep
  // working. The hard limit stays, so that the usual limit can be restored.
  const rlimit none{0, usual.rlim_max};
  setrlimit(RLIMIT_NOFILE, &none);  // works for root, too, who could read any file
  UserDefault settings;
  setrlimit(RLIMIT_NOFILE, &usual);
  EXPECT_EQ(takeErrors(), "cannot read " + testFolder + "UserDefault.json\n");
  EXPECT_EQ(files().size("UserDefault.json"), 11) << "The next start may be able to read it.";
  settings.set("sound", false);
  settings.flush();
  // The first save after the failed reading moves the old file aside before it writes, so its 11
  // bytes are kept.
  EXPECT_EQ(files().size("UserDefault.json.broken"), 11);
}

TEST_F(FileStore, FailedSaveOfSettingsIsRepeated) {
  UserDefault settings;
  settings.set("gold", 7);
  // This creates a folder with the name of the temporary file of the save, so that file can't be
  // written.
  files().write("UserDefault.json.part/in the way", "");
  settings.flush();
  EXPECT_NE(takeErrors(), "");
  settings.flush();
  EXPECT_EQ(takeErrors(), "") << "It must not try again in every frame.";
  files().removeFolder("UserDefault.json.part");
  // Ten seconds are enough for the next attempt. The value was kept in memory, so it need not be
  // set again.
  advanceClocks(10);
  settings.flush();
  EXPECT_EQ(UserDefault().getInteger("gold"), 7);
}

TEST_F(FileStore, FolderCanBeLockedOnlyOnce) {
  {
    // The lock also works against a second object in the same process. Both locks end with this
    // block, so the folder can be locked again below.
    const FolderLock first(testFolder + "a"), beside(testFolder + "b");
    EXPECT_THROW(FolderLock(testFolder + "a"), std::runtime_error);
  }
  const FolderLock next(testFolder + "a");
  EXPECT_TRUE(files().list("").empty()) << "The lock must leave no files.";
}

TEST_F(FileStore, ErrorLogHasLimitedSize) {
  const std::string path = "log/errors.log";
  setLogFile(testFolder + path);
  setLogSink([](LogLevel, const std::string&) {});  // must not stop writing to the file
  logInfo("nothing to worry about");
  // The first sequence clears a terminal. The last two bytes are U+009B in UTF-8, a control
  // character that also starts such sequences, and they become a single question mark.
  logWarn("the first \x1b[2J\xc2\x9b");
  // The first 19 characters are the time. As the warning follows directly, the info line before it
  // was not written to the file.
  EXPECT_EQ(files().read(path)->substr(19), " warning: the first ?[2J?\n")
      << "Control characters must be replaced, as a terminal would execute them.";
  // This makes about 10 MB of text, while all files in the log folder together must stay below 600
  // kB and still contain the newest line.
  for (int i = 0; i < 1000; ++i) logError("%s", std::string(10000, 'x').c_str());
  logError("the last");
  setLogFile("");
  setLogSink({});
  takeErrors();
  EXPECT_TRUE(files().read(path)->ends_with(" ERROR: the last\n"));
  int64_t size = 0;
  for (const std::string& file : files().list("log")) size += files().size(file);
  EXPECT_LT(size, 600'000);
}

TEST_F(FileStore, CrashIsLoggedWithLocation) {
  // EXPECT_EXIT runs this in a child process, so the handler and the log file are not set in the
  // test's own process.
  const auto crash = [this] {
    setLogFile(testFolder + "log/errors.log");
    installCrashHandler();
    std::raise(SIGSEGV);
  };
  // After logging, the process must still die by the same signal, not exit normally.
  EXPECT_EXIT(crash(), testing::KilledBySignal(SIGSEGV), "");
  EXPECT_TRUE(
      std::regex_search(files().read("log/errors.log").value_or(""), std::regex("tests\\S*0x")));
}

TEST(Json, ParsesWhatItWrites) {
  // The id is 2^53 + 1, which a double can't hold, so integers need a type of their own. The
  // number 2.0 must keep its point and the keys their order.
  const std::string text =
      R"({"id":9007199254740993,"rate":0.1,"whole":2.0,"name":"鱼\"\n","none":null,"yes":true,)"
      R"("list":[1,[],{}],"empty":""})";
  EXPECT_EQ(toJson(parseJson(text, "text")), text);
  EXPECT_EQ(parseJson(" 5 ", "text"), Value(5));
  EXPECT_EQ(toJson(Value("\xFF")), "\"\uFFFD\"");
  takeErrors();
  // A million open brackets would exhaust the stack of a recursive parser without a limit on
  // depth. 1e999 is valid syntax but too large for a double.
  for (const std::string& broken : {std::string(), std::string("{} x"), std::string("\"\xFF\""),
                                    std::string(1'000'000, '['), std::string("1e999")}) {
    EXPECT_TRUE(parseJson(broken, "text").isNull());
    EXPECT_NE(takeErrors(), "");
  }
}

TEST(Xml, ReadsAttributesOfElement) {
  const Value award = xmlAttributes("<a DataID=\"7\" name='&lt;Ann&gt;' />");
  EXPECT_EQ(award["DataID"].toInt(), 7);
  EXPECT_EQ(award["name"].toText(), "<Ann>");
  EXPECT_TRUE(xmlAttributes("no element").isNull());
  EXPECT_TRUE(xmlAttributes("").isNull());
}

}  // namespace
