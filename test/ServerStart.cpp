// From the first start to the login screen, with all kinds of replies and updates from the servers.
#include <zip.h>

#include "engine/file/Files.h"
#include "engine/file/Json.h"
#include "engine/ui/Button.h"
#include "engine/walk/Visible.h"
#include "module/config/config.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/sdk/network/NetworkHelper.h"
#include "module/upgrade/script/UpgradeManager.h"
#include "test/ServerFixture.h"

namespace {

// Starts the app against test servers and waits for the screen that proves the outcome: the
// agreement, a dialog or the login. A test usually prepares the servers' configuration, the served
// files and the local files before it starts the app. offer() announces a lobby version, and
// archive() builds the zip to be served for it. Download counts, hallVersion() and takeErrors()
// then tell what has happened. Files outlive app.reset(), so a test with several rounds has to
// remove what the next start must not find.
class ServerStart : public ServerFixture {
 protected:
  // The text is empty while the upgrade view or its label is missing, so this can be polled across
  // changes of the screen. A node of another type would throw std::bad_cast, because the cast is
  // to a reference.
  std::string progress() {
    Node* text = view("UpgradeView") ? view("UpgradeView")->findChild("root/Panel_progress/Text_1")
                                     : nullptr;
    return text ? dynamic_cast<Label&>(*text).getText() : "";
  }
  bool dialogIsOpen() { return view("root") && view("root")->findChild("Image_bg/Button_sure"); }

  // Returns an update archive for the lobby, as the server would offer it.
  std::string archive(const std::string& entry = "module/hall2/version.json",
                      const std::string& folder = "") {
    const std::string path = files().writableFolder() + "made.zip";
    // Both entries get this text as their content. The archive states its version, 6.4, only if
    // one of them is version.json.
    const std::string version = R"({"major": 6, "minor": 4})";
    // ZIP_CREATE also opens an archive that exists already, so without this the entries of an
    // earlier call would remain in it.
    std::filesystem::remove(path);
    zip_t* zip = zip_open(path.c_str(), ZIP_CREATE, nullptr);
    for (const std::string& name : {std::string("module/hall2/res/new.txt"), entry})
      zip_file_add(zip, (folder + name).c_str(),
                   zip_source_buffer(zip, version.data(), version.size(), 0), 0);
    // libzip reads the buffers only now, so the version string has to live until this call. The
    // last 0 of zip_source_buffer leaves its memory to the string.
    zip_close(zip);
    return *files().read(path);
  }
  void offer(int major, int minor) {
    testServers->config.set("hall", {{"major", major}, {"minor", minor}, {"where", where_}});
  }
  // The address is kept before a test changes the record, so that offer() can replace the whole
  // record and still name the usual place.
  void SetUp() override { where_ = testServers->config["hall"]["where"].toText(); }

  // The offered version comes first and the installed one second: these are the changes from 6.0
  // to 6.4. The path fits only a test that offers 6.4 to a lobby with 6.0.
  const std::string kDelta = "/files/hall/6.4/6.0/update.zip";

 private:
  std::string where_;
};

TEST_F(ServerStart, OnlyFirstStartShowsAgreement) {
  startApp();
  ASSERT_TRUE(waitUntil(
      [&] { return view("UpgradeView") && view("UpgradeView")->findChild("XieyiView"); }));
  // Gives a request that is sent too early the time to reach the server before the count is
  // checked.
  runFor(5);
  EXPECT_EQ(testServers->downloadCounts["/ConfigServer/AppConfig"], 0)
      << "Nothing may be requested before the player agrees.";
  tap("UpgradeView/XieyiView/root/Panel_bg/Button_agree");

  std::vector<std::string> steps;
  ASSERT_TRUE(waitUntil([&] {
    // The condition runs many times for the same text, so only changes are recorded. A step that
    // came and went between two checks would be missing, and the comparison below would fail.
    if (const auto text = progress(); !text.empty() && (steps.empty() || steps.back() != text))
      steps.push_back(text);
    return view("LoginView") != nullptr;
  }));
  // These are fifteenths of 100, rounded up: 1/15 is 6.67 and shows as 7%, 2/15 is 13.33 and shows
  // as 14%.
  const std::vector<std::string> whole{"0%",  "7%",  "14%", "20%", "27%", "34%", "40%", "47%",
                                       "54%", "60%", "67%", "74%", "80%", "87%", "94%", "100%"};
  EXPECT_EQ(steps, whole);

  app->restart();
  ASSERT_TRUE(waitUntil([&] { return view("UpgradeView") != nullptr; }));
  EXPECT_FALSE(view("UpgradeView")->findChild("XieyiView"));
  EXPECT_TRUE(waitUntil([&] { return view("LoginView") != nullptr; }));
}

TEST_F(ServerStart, AgreementDependsOnEdition) {
  // Both rounds use channel 12345, which is mapped to "none" and has no notice. The notice is
  // still expected for Tessarin, so the entry for a title has to win over the one for the channel.
  // Marivolt has no title entry and stays with "none".
  files().write(
      "update/module/upgrade/res/copyright.json",
      R"({"editions": {"none": [], "tessarin": ["批准文号：1"]}, "channels": {"12345": "none"},
          "titles": {"Tessarin": "tessarin"}})");
  for (const char* title : {"Tessarin", "Marivolt"}) {
    // This host lives for one round only. The app is reset at the end of the round so that it does
    // not outlive the host.
    ScriptedHost edition({.channel = "12345", .appTitle = title, .copyright = "Example Ltd"});
    const bool isOwn = edition.facts.appTitle == "Tessarin";
    startApp();
    runFor(0.1);
    const Node& shown = view("UpgradeView")->child("XieyiView");
    EXPECT_TRUE(showsText(shown, "Example Ltd*" + std::string(title) + "*"));
    EXPECT_EQ(showsText(shown, "*Tessarin*"), isOwn);
    EXPECT_FALSE(showsText(shown, "*本公司*"));
    EXPECT_EQ(showsText(shown, "客服电话*"), isOwn);
    press("Button_agree");
    EXPECT_EQ(showsText(*view("UpgradeView"), "批准文号*"), isOwn) << "the publication notice";
    app.reset();
  }
}

TEST_F(ServerStart, PlayerCanTryAgainWithoutServer) {
  // With the agreement stored, the start skips XieyiView and goes straight on to the servers.
  userDefault().set("STATE_AGREE", "ok");
  testServers->stop();
  startApp();
  ASSERT_TRUE(waitUntil([&] { return dialogIsOpen(); }));
  tap("root/Image_bg/Button_sure");
  ASSERT_TRUE(waitUntil([&] { return dialogIsOpen(); }))
      << "The question must open after each failure.";
  testServers->start();
  tap("root/Image_bg/Button_sure");
  EXPECT_TRUE(waitUntil([&] { return view("LoginView") != nullptr; }));
}

TEST_F(ServerStart, SlowServerIsReportedToPlayer) {
  userDefault().set("STATE_AGREE", "ok");
  // With nobody polling, requests stay open instead of failing as they do after stop(). The player
  // must therefore see a message about the slow network and not the dialog.
  pollServers = {};
  startApp();
  EXPECT_TRUE(waitForNode("Text_2", "正在检查更新..."));
  EXPECT_TRUE(waitForNode("Text_2", "网络较慢*", 15));
  EXPECT_FALSE(dialogIsOpen());
  // The reply comes late but without a tap, so the waiting start has to go on by itself.
  pollServers = [this] { testServers->poll(); };
  EXPECT_TRUE(waitUntil([&] { return view("LoginView") != nullptr; }));
}

TEST_F(ServerStart, MissingTableDoesNotDelayStart) {
  userDefault().set("STATE_AGREE", "ok");
  // With this delay, no reply comes within the waits of this test, so the request for the table
  // stays open throughout.
  HttpServer silent([](const auto&) { return HttpServer::Response{.delay = 1000}; });
  // Both servers have to be polled: the configuration still comes from testServers, while
  // config_url sends the requests for tables to the silent one.
  pollServers = [&] {
    testServers->poll();
    silent.poll();
  };
  testServers->config.set("config_url", silent.address() + "/");
  testServers->config.at("config_list").set("GameVip_config", "9.0");
  // The saved 8.9 is older than the offered 9.0, so the new table is wanted, but the old one is
  // good enough until it arrives.
  files().writeJson("data/GameVip_config.json",
                    {{"version", "8.9"}, {"GameVipList", Value::list({"kept"})}});
  startApp();
  ASSERT_TRUE(waitUntil([&] { return progress() == "100%"; }));
  EXPECT_TRUE(waitUntil([&] { return view("LoginView") != nullptr; }, 5));
  EXPECT_EQ(networkHelper().tableRows("GameVip")[0], "kept")
      << "The old table must be used until the new one arrives.";
}

TEST_F(ServerStart, InterruptedDownloadWaitsForPlayerAfterThreeTries) {
  userDefault().set("STATE_AGREE", "ok");
  int requests = 0;
  HttpServer web([&](const auto&) {
    ++requests;
    // The body has 12 bytes and the connection closes after 6, so each reply breaks off before its
    // end.
    return HttpServer::Response{.body = "a part of it", .closeAfterBytes = 6};
  });
  pollServers = [&] {
    testServers->poll();
    web.poll();
  };
  testServers->config.set("hall", {{"major", 6}, {"minor", 4}, {"where", web.address() + "/"}});
  startApp();
  ASSERT_TRUE(waitUntil([&] { return dialogIsOpen(); }));
  // A minute without a further request shows that the app has stopped trying and waits for the
  // player.
  runFor(60);
  EXPECT_EQ(requests, 3);
  press("Button_sure");
  // A tap starts a new set of three tries: 3 requests before it and 3 after it make 6.
  EXPECT_TRUE(waitUntil([&] { return requests == 6 && dialogIsOpen(); }));
}

TEST_F(ServerStart, HomeThatCannotBeWrittenIsReportedBeforeLogin) {
  userDefault().set("STATE_AGREE", "ok");
  // This makes data/sample.part a folder with something in it, so no file of that name can be
  // opened for writing.
  files().write("data/sample.part/in the way", "");
  startApp();
  ASSERT_TRUE(waitForNode("Text_text", "无法保存*"));
  // The failed write is expected to report errors. Taking them also empties the list.
  takeErrors();
  runFor(5);
  // The warning has to hold up the start: as long as it is open, not even the configuration may be
  // requested.
  EXPECT_EQ(testServers->downloadCounts["/ConfigServer/AppConfig"], 0);
  press("Button_sure");
  ASSERT_TRUE(waitUntil([&] { return view("LoginView") != nullptr; }));
  EXPECT_FALSE(dialogIsOpen()) << "The warning must appear only once.";
}

TEST_F(ServerStart, SilentServerIsReplacedByFallback) {
  userDefault().set("STATE_AGREE", "ok");
  int requests = 0;
  HttpServer silent([&](const auto&) {
    ++requests;
    return HttpServer::Response{.delay = 1000};
  });
  pollServers = [&] {
    testServers->poll();
    silent.poll();
  };
  startApp();
  config().fallbackServerAddress =
      std::exchange(config().configServerAddress, silent.address().substr(7));
  // The wait is longer here because three tries have to run out of time before the fallback gets
  // its turn.
  EXPECT_TRUE(waitUntil([&] { return view("LoginView") != nullptr; }, 25));
  EXPECT_EQ(requests, 3) << "A silent server must be tried three times, like any other.";
}

TEST_F(ServerStart, FallbackServerIsUsedUnlessThisIsATest) {
  userDefault().set("STATE_AGREE", "ok");
  for (const bool isTest : {false, true}) {
    startApp();
    // Nobody listens at this port, so the first server fails while the fallback works. The round
    // with isTestServer has to end in the dialog all the same, although a working server is known.
    config().fallbackServerAddress = std::exchange(config().configServerAddress, "127.0.0.1:9");
    config().isTestServer = isTest;
    EXPECT_TRUE(waitUntil([&] { return isTest ? dialogIsOpen() : view("LoginView") != nullptr; }));
    EXPECT_EQ(config().configServerAddress, "127.0.0.1:9")
        << "The next start must try the first server again.";
    app.reset();
  }
}

TEST_F(ServerStart, ServerNamedByFlagHasNoFallback) {
  userDefault().set("STATE_AGREE", "ok");
  // The fallback is written into the settings file before the app exists, so that the app finds a
  // working one when it starts.
  Value settings = files().readJson("config/config.json");
  settings.at("CONFIG_SERVER").set("fallback", testServers->configServerAddress());
  files().writeJson("config/config.json", settings);
  // The address is passed to the app itself here, in place of startApp(). It leads nowhere, and
  // the dialog has to open although the settings name a fallback. The count of 0 below shows that
  // the fallback was not even asked.
  app.emplace("127.0.0.1:9");
  EXPECT_TRUE(waitUntil([&] { return dialogIsOpen(); }));
  EXPECT_EQ(testServers->downloadCounts["/ConfigServer/AppConfig"], 0);
}

TEST_F(ServerStart, DeveloperCanChooseServer) {
  userDefault().set("STATE_AGREE", "ok");
  Value settings = files().readJson("config/config.json");
  settings.set("SHOW_SELECT_SERVER", true);
  files().writeJson("config/config.json", settings);
  startApp();
  // The configured server is made unreachable, so the login can be reached only through the
  // address typed below.
  config().configServerAddress = "127.0.0.1:9";
  const std::string panel = "UpgradeView/root/Panel_1/";
  ASSERT_TRUE(waitUntil([&] { return findVisible("Panel_1"); }));
  runFor(5);
  EXPECT_FALSE(dialogIsOpen()) << "Nothing may start before the choice.";
  // The field has to be touched first, so that it receives the typed text.
  tap(panel + "TextField_address");
  director().typeText(testServers->configServerAddress());
  tap(panel + "Button_other");
  EXPECT_TRUE(waitUntil([&] { return view("LoginView") != nullptr; }));
}

TEST_F(ServerStart, UpdateIsInstalledOnce) {
  offer(6, 4);
  testServers->servedFiles[kDelta] = archive();
  startApp();
  press("Button_agree");  // only the first start shows this
  ASSERT_TRUE(waitUntil([&] { return view("UpgradeLockView") != nullptr; }));
  ASSERT_TRUE(waitUntil([&] { return view("LoginView") != nullptr; }));
  EXPECT_EQ(hallVersion().text(), "6.4");
  EXPECT_TRUE(files().exists("hall2/res/new.txt"));

  app.reset();  // a cold start
  startApp();
  ASSERT_TRUE(waitUntil([&] { return view("LoginView") != nullptr; }));
  // The count covers both starts. It stays at 1 only if the second start recognises the installed
  // 6.4 and does not load it again.
  EXPECT_EQ(testServers->downloadCounts[kDelta], 1);

  // A newer package is installed. The update for the old one must be removed.
  app.reset();
  // The record is rewritten to name 7.9 as the package that the update was made for, which makes
  // the running package the newer one.
  files().writeJson("update/config_update.json", {{"channel", "99501"},
                                                  {"bin", {{"major", 7}, {"minor", 9}}},
                                                  {"old", {{"major", 6}, {"minor", 0}}}});
  // The server goes back to 6.0. If it still offered 6.4, the app would install that again, and
  // nobody could tell whether the old update had been removed.
  testServers->config.at("hall").set("minor", 0);
  startApp();
  ASSERT_TRUE(waitUntil([&] { return view("LoginView") != nullptr; }));
  EXPECT_EQ(hallVersion().text(), "6.0");
}

TEST_F(ServerStart, WholeArchiveIsUsedIfChangesAreMissing) {
  userDefault().set("STATE_AGREE", "ok");
  offer(6, 4);
  Value& where = testServers->config.at("hall").at("where");
  where = where.toText().substr(0, where.toText().size() - 1);  // without the "/" at its end
  startApp();
  // Neither the changes nor the whole archive is served yet, so the first attempt has to end with
  // this message.
  ASSERT_TRUE(waitForNode("Text_text", "服务器上没有更新包*"));
  // Only the whole archive appears, at a path without the installed version. The changes are still
  // missing, so the second attempt has to pass over them to get here.
  testServers->servedFiles["/files/hall/6.4/update.zip"] = archive();
  press("Button_sure");
  ASSERT_TRUE(waitUntil([&] { return view("LoginView") != nullptr; }));
  EXPECT_EQ(hallVersion().text(), "6.4");
}

TEST_F(ServerStart, MissingChangesAreNoticedInAnyReply) {
  userDefault().set("STATE_AGREE", "ok");
  const std::string archiveBytes = archive(), path = "hall/6.4/update.zip";
  // Different ways in which a web server may answer for a file that it does not have: an error
  // with a body of 17 MiB, a refusal, a redirect, and two pages that claim success with status
  // 200.
  const HttpServer::Response pages[] = {{.status = 404, .body = std::string(17 << 20, '.')},
                                        {.status = 403},
                                        {.status = 302, .headerLines = {"Location: /"}},
                                        {.body = "<html>"},
                                        {.body = std::string(2000, '.')}};
  for (const HttpServer::Response& page : pages) {
    HttpServer web([&](const HttpServer::Request& request) {
      // The whole archive and its signature are answered properly. Any other request, such as the
      // one for the changes, gets the page of this round.
      if (request.path == "/" + path) return HttpServer::Response{.body = archiveBytes};
      if (request.path != "/" + path + ".sig") return page;
      // The signed text is the path, a line break and the bytes of the archive. A signature
      // therefore fits only one archive at one path.
      return HttpServer::Response{.body = testServers->signer.sign(path + "\n" + archiveBytes)};
    });
    pollServers = [&] {
      testServers->poll();
      web.poll();
    };
    testServers->config.set("hall", {{"major", 6}, {"minor", 4}, {"where", web.address() + "/"}});
    startApp();
    EXPECT_TRUE(waitUntil([&] { return view("LoginView") != nullptr; })) << page.status;
    EXPECT_EQ(hallVersion().text(), "6.4") << page.status;
    EXPECT_EQ(takeErrors().empty(), page.status != 200)
        << "Only a page with status 200 is an archive without a signature.";
    app.reset();
    // Without this, the next round would start with 6.4 installed and would have no reason to ask
    // for an update.
    files().removeFolder("update");
  }
}

TEST_F(ServerStart, WithoutKeyThereAreNoUpdates) {
  userDefault().set("STATE_AGREE", "ok");
  offer(6, 4);
  testServers->servedFiles[kDelta] = archive();
  startApp();
  config().publicUpdateKey = "";
  ASSERT_TRUE(waitUntil([&] { return view("LoginView") != nullptr; }));
  // A newer lobby is both offered and served here, so a count of 0 shows that the app has not even
  // tried to load it.
  EXPECT_EQ(testServers->downloadCounts[kDelta], 0);
  EXPECT_FALSE(upgradeManager().checknewVersion())
      << "The login screen must not ask for the update, either.";
}

TEST_F(ServerStart, ArchiveWithoutVersionIsInstalledOnce) {
  userDefault().set("STATE_AGREE", "ok");
  offer(6, 4);
  // This entry takes the place of version.json. The lobby has to get 6.4 from the server's offer
  // instead, as it would otherwise still count as 6.0 and ask for the same update again.
  testServers->servedFiles[kDelta] = archive("module/hall2/res/more.txt");
  startApp();
  ASSERT_TRUE(waitUntil([&] { return view("LoginView") != nullptr; }));
  EXPECT_EQ(hallVersion().text(), "6.4");
  EXPECT_FALSE(upgradeManager().checknewVersion());
}

TEST_F(ServerStart, DamagedUpdateIsRemoved) {
  userDefault().set("STATE_AGREE", "ok");
  offer(6, 4);
  testServers->servedFiles[kDelta] = archive();
  for (const std::string file :
       {"upgrade/res/main/LayerMain.layout", "hall2/res/login/LayerLogin.layout",
        "hall2/res/main/LayerMain.layout"}) {
    // A file under update/module is used in place of the package's file of the same name, so a
    // lone line break breaks this layout. In the first round there is no other part of an update
    // yet, while the later rounds damage the 6.4 that the round before has installed.
    files().write("update/module/" + file, "\n");
    app.reset();
    startApp();
    EXPECT_TRUE(waitUntil([&] { return view("LoginView") != nullptr; }, 10)) << file;
    if (files().exists("update/module/" + file)) {  // used only after the login
      // The third layout is not read on the way to the login, so its damage is noticed only when
      // the lobby opens. The app then has to remove the update and load it again.
      mainController().showHall();
      EXPECT_TRUE(waitUntil([&] { return hallVersion().text() == "6.4"; }, 10));
    }
    EXPECT_FALSE(files().exists("update/module/" + file));
    EXPECT_EQ(hallVersion().text(), "6.4") << "The update must be downloaded again.";
    takeErrors();
  }
}

TEST_F(ServerStart, FaultyUpdateIsDownloadedOnce) {
  userDefault().set("STATE_AGREE", "ok");
  offer(6, 4);
  // The archive is intact and signed, but the layout of the login screen is replaced by the JSON
  // text of a version. The fault therefore shows only after the installation, when the screen is
  // built.
  testServers->servedFiles[kDelta] = archive("module/hall2/res/login/LayerLogin.layout");
  // The second round checks that the app remembers the fault across starts: the count has to stay
  // at 1 and the lobby at 6.0.
  for (const char* time : {"the first start", "another"}) {
    startApp();
    EXPECT_TRUE(waitUntil([&] { return view("LoginView") != nullptr; }, 20)) << time;
    EXPECT_EQ(hallVersion().text(), "6.0") << time;
    EXPECT_EQ(testServers->downloadCounts[kDelta], 1) << time;
    EXPECT_FALSE(upgradeManager().checknewVersion())
        << "The login screen must not ask for this update.";
    takeErrors();
    app.reset();
  }
  // The corrected archive has the same version and the same path as the faulty one, so neither of
  // these may be what the app remembers it by.
  testServers->servedFiles[kDelta] = archive();
  startApp();
  EXPECT_TRUE(waitUntil([&] { return view("LoginView") != nullptr; }));
  EXPECT_EQ(hallVersion().text(), "6.4") << "A corrected update must be installed.";
}

TEST_F(ServerStart, FullDiskDoesNotCauseEndlessRestarts) {
  userDefault().set("STATE_AGREE", "ok");
  files().writeJson("update/config_update.json", {{"channel", "another"}});
  // The record above names another channel, so it has to be replaced. The folder made here takes
  // the name of the .part file and prevents the writing. The login must still be reached, with the
  // outdated record in place.
  files().write("update/config_update.json.part/in the way", "");
  startApp();
  EXPECT_TRUE(waitUntil([&] { return view("LoginView") != nullptr; }));
  takeErrors();
}

TEST_F(ServerStart, InvalidArchiveChangesNothing) {
  userDefault().set("STATE_AGREE", "ok");
  offer(6, 4);
  const std::string validArchive = archive();
  struct Case {
    const char* description;
    std::string bytes;
    std::string signature;  // "" for a valid one
  };
  // The first three rows pair an intact archive with a signature that does not fit it. The other
  // four are signed correctly and have to be refused for what they contain. The old one has the
  // right bytes, but they are signed for the path of 5.9.
  const Case cases[] = {
      {"unsigned", validArchive, "nobody's"},
      {"signed for another", validArchive, testServers->signer.sign("something else")},
      {"an old one", validArchive,
       testServers->signer.sign("hall/5.9/update.zip\n" + validArchive)},
      {"truncated", validArchive.substr(0, validArchive.size() / 2), ""},
      {"not an archive", "<html>", ""},
      {"leads out of the folder", archive("../../escaped.json"), ""},
      {"in another folder", archive("module/hall2/version.json", "changes/"), ""},
  };
  for (const Case& row : cases) {
    testServers->servedFiles[kDelta] = row.bytes;
    // A signature left from the row before would make the next archive fail for the wrong reason:
    // the truncated one has to be refused although its own signature is valid.
    testServers->servedFiles.erase(kDelta + ".sig");
    if (!row.signature.empty()) testServers->servedFiles[kDelta + ".sig"] = row.signature;
    startApp();
    EXPECT_TRUE(waitUntil([&] { return dialogIsOpen(); })) << row.description;
    EXPECT_EQ(hallVersion().text(), "6.0") << row.description;
    // new.txt is the first entry of the archive, so its absence shows that nothing was unpacked
    // before the fault was found.
    EXPECT_FALSE(files().exists("hall2/res/new.txt")) << row.description;
    takeErrors();
    app.reset();
  }
  testServers->servedFiles[kDelta] = validArchive;
  startApp();
  EXPECT_TRUE(waitUntil([&] { return view("LoginView") != nullptr; }))
      << "A valid archive must still work.";
}

struct Phone : ScriptedHost {
  explicit Phone(const char* platform, const char* package = "8.0")
      : ScriptedHost({platform, "99501", package, "Tessarin"}) {}

  // Returns the first recorded call of this name, or nullptr. The pointer leads into calls and
  // must not be used after calls is cleared.
  const Call* findCall(const std::string& operation) const {
    const auto call = std::ranges::find(calls, operation, &Call::operation);
    return call == calls.end() ? nullptr : &*call;
  }
};

TEST_F(ServerStart, NewPackageIsGivenToInstaller) {
  userDefault().set("STATE_AGREE", "ok");
  testServers->config.at("bin").merge(
      {{"version", "9.0"},
       {"where", "http://" + testServers->configServerAddress() + "/files/new.apk"}});
  Phone phone("android");
  startApp();
  ASSERT_TRUE(waitUntil([&] { return dialogIsOpen(); })) << "The server doesn't have the package.";
  EXPECT_TRUE(phone.findCall("recordUpgradeError"));

  testServers->servedFiles["/files/new.apk"] = "a package";
  tap("root/Image_bg/Button_sure");
  ASSERT_TRUE(waitUntil([&] { return dialogIsOpen(); })) << "The phone has no installer.";
  // Without an installer the app has to stay open, so that the player can try again from the
  // dialog.
  EXPECT_FALSE(director().isQuitting());

  phone.results["installApk"] = true;
  tap("root/Image_bg/Button_sure");
  ASSERT_TRUE(waitUntil([&] { return director().isQuitting(); }));
  // Handing over the package has to be the last call before the app quits, as only the last one is
  // examined here.
  const std::string path = phone.calls.back().arguments.toText();
  EXPECT_EQ(path, files().writableFolder() + "update/tempUpdate.apk");
  EXPECT_EQ(files().read("update/tempUpdate.apk"), "a package");
  // The installer is a different program, so the file has to be readable for others than its
  // owner.
  const auto rights = std::filesystem::status(path).permissions();
  EXPECT_NE(rights & std::filesystem::perms::others_read, std::filesystem::perms::none);

  app.reset();
  Phone apple("ios");
  startApp();
  // On this platform nothing is downloaded: the address from the configuration is passed on
  // unchanged.
  ASSERT_TRUE(waitUntil([&] { return apple.findCall("DeviceController.updateApp"); }));
  EXPECT_EQ(apple.calls.back().arguments["_url"], testServers->config["bin"]["where"]);
}

TEST_F(ServerStart, PhonePermissionsAreRequestedOnce) {
  userDefault().set("STATE_AGREE", "ok");
  Phone phone("android");
  // The empty result leaves the question for permissions unanswered until sendResult() is called
  // below, and the start has to wait for that.
  phone.results = {{"getSysSDKVersion", 30}, {"askAllPermission", Value()}};
  startApp();
  ASSERT_TRUE(waitUntil([&] { return phone.findCall("askAllPermission"); }));
  runFor(2);
  EXPECT_FALSE(view("LoginView"));
  phone.sendResult("askAllPermission", {});
  // No time passes between the answer and this check, so the answer itself has to trigger the next
  // call.
  EXPECT_TRUE(phone.findCall("readSdcardAccount"));
  ASSERT_TRUE(waitUntil([&] { return view("LoginView"); }));

  // The calls of the first start have to go, as findCall() would otherwise still find its
  // askAllPermission.
  phone.calls.clear();
  app->restart();
  ASSERT_TRUE(waitUntil([&] { return phone.findCall("readSdcardAccount"); }));
  EXPECT_FALSE(phone.findCall("askAllPermission"));
}

TEST_F(ServerStart, BuildUnderReviewHasItsOwnServers) {
  startWithAgreement();
  testServers->config.merge(
      {{"ios_verify_version", 120},
       {"share_url", "usual"},
       {"second", Value{{"game_server_ip", "second"},
                        {"bin", Value{{"version", "8.1"}, {"popup", Value::record()}}},
                        {"hall", Value{{"major", 6}}}}}});
  testServers->config.at("bin").merge({{"secondVersion", "8.0"}, {"hideguest", true}});
  // On android the package decides: 8.0 equals secondVersion and keeps the usual values, while 8.1
  // gets the second record as a whole, without a share_url. On ios the build decides: 120 keeps
  // the usual values, while 121 changes only the game server. In each row the number that does not
  // count for the platform would give the opposite result, so using the wrong one is noticed.
  const struct {
    const char *platform, *package;
    int build;
    const char *server, *share;
    bool hidesGuest;
  } cases[] = {{"android", "8.0", 121, "127.0.0.1", "usual", true},
               {"android", "8.1", 0, "second", "", false},
               {"ios", "8.1", 120, "127.0.0.1", "usual", true},
               {"ios", "8.0", 121, "second", "usual", true}};
  for (const auto& [platform, package, build, server, share, hidesGuest] : cases) {
    Phone phone(platform, package);
    phone.results["DeviceController.getSysBuildVersion"] = build;
    fetchConfig();
    EXPECT_EQ(serverConfig().getGameServer()["ip"], server) << platform << package;
    EXPECT_EQ(serverConfig().text("share_url"), share) << platform << package;
    EXPECT_EQ(serverConfig().isPackageOptionOn("hideguest"), hidesGuest) << platform << package;
  }
}

// A table that was saved by an earlier start is used only if the network fails.
TEST_F(ServerStart, TableOfServerReplacesSavedOne) {
  const auto table = [](const char* version, const char* from) {
    return Value{{"version", version}, {"vipList", Value::list({from})}};
  };
  const auto inUse = [] {
    const Value& firstRow = networkHelper().tableRows("vip")[0];
    return firstRow.isText() ? firstRow.toText() : "the package's";  // also if there is no table
  };
  const std::string kUrl = testServers->config["config_url"].toText(),
                    kNobody = "http://127.0.0.1:9/";
  // A saved table counts only if the server cannot be reached and its version is not above the
  // offered one: 1.9 is kept for an offered 1.10, but 9.9 is not. The parts are compared as
  // numbers, as 1.10 would come before 1.9 in the order of text. Even a saved table of the same
  // version gives way to the served one.
  const struct {
    const char *offeredVersion, *savedVersion;
    std::string url;
    const char *servedVersion, *expectedTable;
  } cases[] = {{"", "9.9", kUrl, "", "the package's"},  // 1.0
               {"1.0", "9.9", kUrl, "", "the package's"},
               {"1.10", "1.10", kUrl, "1.10", "served"},
               {"1.10", "9.9", kUrl, "1.10", "served"},
               {"1.10", "1.9", kUrl, "", "the package's"},  // the server has removed it
               {"1.10", "1.9", kNobody, "", "kept"},
               {"1.10", "9.9", kNobody, "", "the package's"}};
  for (const auto& [offeredVersion, savedVersion, url, servedVersion, expectedTable] : cases) {
    SCOPED_TRACE(std::string(offeredVersion) + " " + savedVersion + " " + url + servedVersion);
    app.reset();
    startWithAgreement();
    files().writeJson("data/vip_config.json", table(savedVersion, "kept"));
    testServers->servedFiles.clear();
    if (*servedVersion)
      testServers->servedFiles["/files/vip_config.json"] = toJson(table(servedVersion, "served"));
    testServers->config.set("config_url", url);
    testServers->config.at("config_list").set("vip_config", offeredVersion);
    // The app still holds the configuration from its start. It learns of the changes above only
    // through this call.
    fetchConfig();
    bool isOver = false;
    // The callback marks the end of the request whether or not a table has arrived, so its
    // argument is ignored and the table in use is checked instead.
    networkHelper().getJsonConf("vip", nullptr, [&](bool) { isOver = true; });
    ASSERT_TRUE(waitUntil([&] { return isOver; }));
    EXPECT_EQ(inUse(), expectedTable);
  }

  testServers->config.set("config_url", kUrl);
  fetchConfig();
  auto screen = make<Node>();
  testServers->servedFiles = {{"/files/vip_config.json", toJson(table("1.10", "late"))}};
  networkHelper().getJsonConf("vip", screen.get(), [](bool) {
    ADD_FAILURE() << "The screen that has requested this is deleted.";
  });
  // Nothing has been polled since the request, so the reply cannot arrive before the screen is
  // gone. The callback must then stay silent, but the table itself has to be taken over.
  screen = nullptr;
  EXPECT_TRUE(waitUntil([&] { return inUse() == "late"; }));
}

TEST_F(ServerStart, TableThatArrivesAfterLoginIsUsed) {
  startWithAgreement();
  logIn();
  Value shop = files().readJson("hall2/res/json/GameShop_config.json");
  shop.set("version", "1.3");
  shop.at("GameShopList").at(0).set("name", "新");
  const int id = int(shop["GameShopList"][0]["shopId"].toInt());
  testServers->servedFiles = {{"/files/GameShop_config.json", toJson(shop)}};
  testServers->config.at("config_list").set("GameShop_config", "1.3");
  fetchConfig();
  // The request is made only after the login, so the row read through data().csv has to follow a
  // table that arrives while the lobby is in use.
  networkHelper().getJsonConf("GameShop", nullptr, [](bool) {});
  EXPECT_TRUE(waitUntil([&] { return data().csv.getGameShopByShopId(id)["name"] == "新"; }));
}

// The owner of a public network can reply in place of any server. At home, nothing of this may
// remain.
TEST_F(ServerStart, NothingRemainsFromForeignNetwork) {
  // 1e39 is beyond the largest float, about 3.4e38, so these coordinates become infinite in a
  // renderer that stores them as floats.
  const std::string kDeadly = R"(<svg xmlns='http://www.w3.org/2000/svg' width='250' height='356'>
<linearGradient id='a' gradientUnits='userSpaceOnUse' x1='1e39' x2='-1e39'><stop offset='0'/>
<stop offset='1'/></linearGradient><rect width='250' height='356' fill='url(#a)'/></svg>)";
  const std::string kTable = "GameShop_config", kShop = "/files/" + kTable + ".json";
  // Every item gets the same name and a price of 1, which is shown as 0.01元. The foreign table can
  // thus be told from the package's at a glance.
  const auto shop = [](const char* version, const char* name) {
    Value table = files().readJson("hall2/res/json/GameShop_config.json");
    table.set("version", version);
    for (size_t i = 0; i < table["GameShopList"].size(); ++i)
      table.at("GameShopList").at(i).merge({{"name", name}, {"price", 1}});
    return toJson(table);
  };
  const auto sells = [this](const char* name, const char* price) {
    startApp();
    EXPECT_TRUE(waitUntil([&] { return view("LoginView") != nullptr; }));
    logIn();
    hall().replaceScene("HallView");
    EXPECT_TRUE(waitForNode("kelpora"));
    runFor(1);  // for the adverts
    press("btn_shop");
    press("PayFirstView/Button_close");
    EXPECT_TRUE(waitForNode("ShopView", name)) << visibleTree();
    EXPECT_TRUE(waitForNode("ShopView", price));
  };
  userDefault().set("STATE_AGREE", "ok");
  // A copy from before any change, so that each visit at home starts from the same configuration.
  const Value honest = testServers->config;
  const struct {
    const char *named, *served, *name, *price;
  } homes[] = {{"", "", "60000金币", "6元"},
               {"1.3", "", "60000金币", "6元"},
               {"1.3", "1.3", "新", "0.01元"}};
  // At home the server names no version, names one without having the file, or has the file too.
  // Only the last may change the shop; the first two have to show the package's table. The foreign
  // 1.3 equals the version named at home, so a table left from there could not be recognised by
  // its number.
  for (const auto& home : homes)
    for (const char* version : {"999999.0", "1.3"}) {
      testServers->config.at("config_list").set(kTable, version);
      testServers->servedFiles = {
          {kShop, shop(version, "上当")},
          {"/files/ad_config.json", R"({"adList": [{"image": "ad_first.png"},
                          {"image": "evil.png"}, {"image": "evil.svg"}]})"},
          {"/files/ad_first.png", kDeadly},
          {"/files/evil.svg", kDeadly}};
      sells("上当", "0.01元");
      EXPECT_NE(takeErrors(), "");
      app.reset();

      files().write("data/evil.svg", kDeadly);  // as an older version has saved it
      testServers->config = honest;
      testServers->servedFiles.clear();
      if (*home.named) testServers->config.at("config_list").set(kTable, home.named);
      if (*home.served) testServers->servedFiles[kShop] = shop(home.served, home.name);
      sells(home.name, home.price);
      // The foreign network has served another picture under this name. The saved file has to be
      // the real one again, byte for byte.
      EXPECT_EQ(files().read("data/adverts/ad_first.png"),
                files().read(paths().packageFolder + "peer/files/ad_first.png"));
      EXPECT_EQ(takeErrors(), "");

      // Leads from the module folder to the same file, so that the check is not limited to names
      // that begin with data/.
      const auto around =
          std::filesystem::relative(testFolder, paths().moduleFolder) / "data/evil.svg";
      for (const std::string name : {"data/evil.svg", "data/evil.png", around.c_str()})
        EXPECT_TRUE(pictures().get(name)->isPlaceholder) << name;
      EXPECT_NE(takeErrors(), "");
      app.reset();
    }
}

TEST_F(ServerStart, VersionsDecideWhatIsUpdated) {
  startWithAgreement();
  struct Case {
    const char *package, *server;
    int major, minor;
    UpgradeManager::Decision::Kind kind;
    std::vector<std::string> paths;
  };
  using Decision = UpgradeManager::Decision;
  // A new major version of the package, 9.0, is downloaded, while 8.9 does not hold up the start.
  // For the lobby, 6.10 follows 6.0 within the same major version, so the changes are listed first
  // and the whole archive second. For 7.0 there is only the whole archive, and 5.9 is older than
  // what is installed.
  const Case cases[] = {
      {"8.0", "9.0", 6, 0, Decision::DownloadApk, {""}},
      {"8.0", "8.9", 6, 0, Decision::Start, {}},
      {"8.0", "8.0", 7, 0, Decision::DownloadZip, {"hall/7.0/update.zip"}},
      {"8.0",
       "8.0",
       6,
       10,
       Decision::DownloadZip,
       {"hall/6.10/6.0/update.zip", "hall/6.10/update.zip"}},
      {"8.0", "8.0", 5, 9, Decision::Start, {}},
  };
  for (const Case& c : cases) {
    offer(c.major, c.minor);
    testServers->config.at("bin").set("version", c.server);
    fetchConfig();
    const Decision decision = upgradeManager().checkUpdate();
    EXPECT_EQ(decision.kind, c.kind) << c.server << " " << c.major << "." << c.minor;
    // Only the ends are compared, as the server's address comes before them. The empty path of the
    // first row fits any address, so there only the number of addresses is checked.
    EXPECT_TRUE(std::ranges::equal(decision.urls, c.paths, [](const auto& url, const auto& path) {
      return url.ends_with(path);
    }));
  }
}

}  // namespace
