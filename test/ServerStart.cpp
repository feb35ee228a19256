// From the first start to the login screen, with everything the servers may have in store.
#include <zip.h>

#include "engine/file/Files.h"
#include "engine/ui/Button.h"
#include "module/config/config.h"
#include "module/upgrade/script/managers/UpgradeManager.h"
#include "test/ServerStage.h"

namespace {

class ServerStart : public ServerStage {
 protected:
  std::string progress() {
    Node* text = view("UpgradeView") ? view("UpgradeView")->findChild("root/Panel_progress/Text_1")
                                     : nullptr;
    return text ? dynamic_cast<Label&>(*text).getText() : "";
  }
  bool dialogIsOpen() { return view("root") && view("root")->findChild("Image_bg/Button_sure"); }

  // An archive that renews the lobby, as the server would offer it.
  std::string archive(const std::string& entry = "module/hall2/version.json") {
    const std::string path = files().writablePath() + "made.zip";
    const std::string version = R"({"major": 6, "minor": 4})";
    std::filesystem::remove(path);
    zip_t* zip = zip_open(path.c_str(), ZIP_CREATE, nullptr);
    for (const std::string& name : {std::string("module/hall2/res/new.txt"), entry})
      zip_file_add(zip, name.c_str(), zip_source_buffer(zip, version.data(), version.size(), 0), 0);
    zip_close(zip);
    return *files().read(path);
  }
  void offer(int major, int minor) {
    peer->config.set("hall", {{"major", major}, {"minor", minor}, {"where", where_}});
  }
  void SetUp() override { where_ = peer->config["hall"]["where"].toText(); }

  const std::string kDelta = "/files/hall/6.4/6.0/update.zip";

 private:
  std::string where_;
};

TEST_F(ServerStart, TheFirstStartAsksTheSecondDoesNot) {
  start();
  ASSERT_TRUE(
      until([&] { return view("UpgradeView") && view("UpgradeView")->findChild("XieyiView"); }));
  pass(5);
  EXPECT_EQ(peer->fetched["/ConfigServer/AppConfig"], 0)
      << "nothing happens before the player agrees";
  tap("UpgradeView/XieyiView/root/Button_agree");

  std::vector<std::string> steps;
  ASSERT_TRUE(until([&] {
    if (const auto now = progress(); !now.empty() && (steps.empty() || steps.back() != now))
      steps.push_back(now);
    return view("LoginView") != nullptr;
  }));
  const std::vector<std::string> whole{"0%",  "7%",  "14%", "20%", "27%", "34%", "40%", "47%",
                                       "54%", "60%", "67%", "74%", "80%", "87%", "94%", "100%"};
  EXPECT_EQ(steps, whole);

  app->restart();
  ASSERT_TRUE(until([&] { return view("UpgradeView") != nullptr; }));
  EXPECT_FALSE(view("UpgradeView")->findChild("XieyiView"));
  EXPECT_TRUE(until([&] { return view("LoginView") != nullptr; }));
}

TEST_F(ServerStart, WithoutAServerThePlayerMayTryAgain) {
  userDefault().set("STATE_AGREE", "ok");
  peer->goDown();
  start();
  ASSERT_TRUE(until([&] { return dialogIsOpen(); }));
  tap("root/Image_bg/Button_sure");
  ASSERT_TRUE(until([&] { return dialogIsOpen(); })) << "as often as it fails";
  peer->comeUp();
  tap("root/Image_bg/Button_sure");
  EXPECT_TRUE(until([&] { return view("LoginView") != nullptr; }));
}

TEST_F(ServerStart, AnUpdateIsTakenOnce) {
  userDefault().set("STATE_AGREE", "ok");
  offer(6, 4);
  peer->served[kDelta] = archive();
  start();
  ASSERT_TRUE(until([&] { return view("UpgradeLockView") != nullptr; }));
  ASSERT_TRUE(until([&] { return view("LoginView") != nullptr; }));
  EXPECT_EQ(hallVersion().text(), "6.4");
  EXPECT_TRUE(files().exists("hall2/res/new.txt"));

  app.reset();  // a cold start
  start();
  ASSERT_TRUE(until([&] { return view("LoginView") != nullptr; }));
  EXPECT_EQ(peer->fetched[kDelta], 1);

  // The package is replaced by a newer one: what an update had brought for the old one goes.
  app.reset();
  files().writeJson("update/config_update.json", {{"channel", "99501"},
                                                  {"bin", {{"major", 7}, {"minor", 9}}},
                                                  {"old", {{"major", 6}, {"minor", 0}}}});
  peer->config.at("hall").set("minor", 0);
  start();
  ASSERT_TRUE(until([&] { return view("LoginView") != nullptr; }));
  EXPECT_EQ(hallVersion().text(), "6.0");
}

TEST_F(ServerStart, ABadArchiveChangesNothing) {
  userDefault().set("STATE_AGREE", "ok");
  offer(6, 4);
  const std::string good = archive();
  struct Case {
    const char* what;
    std::string bytes;
    std::string signature;  // "" for a true one
  };
  const Case cases[] = {
      {"unsigned", good, "nobody's"},
      {"signed for another", good, peer->signer.sign("something else")},
      {"truncated", good.substr(0, good.size() / 2), ""},
      {"not an archive", "<html>", ""},
      {"leads out of the folder", archive("../../escaped.json"), ""},
  };
  for (const Case& bad : cases) {
    peer->served[kDelta] = bad.bytes;
    peer->served.erase(kDelta + ".sig");
    if (!bad.signature.empty()) peer->served[kDelta + ".sig"] = bad.signature;
    start();
    EXPECT_TRUE(until([&] { return dialogIsOpen(); })) << bad.what;
    EXPECT_EQ(hallVersion().text(), "6.0") << bad.what;
    EXPECT_FALSE(files().exists("hall2/res/new.txt")) << bad.what;
    takeErrors();
    app.reset();
  }
  peer->served[kDelta] = good;
  start();
  EXPECT_TRUE(until([&] { return view("LoginView") != nullptr; })) << "a good one still works";
}

TEST_F(ServerStart, VersionsDecide) {
  startAgreed();
  struct Case {
    const char *package, *server;
    int major, minor;
    UpgradeManager::Decision::Kind kind;
    const char* path;
  };
  using Decision = UpgradeManager::Decision;
  const Case cases[] = {
      {"8.0", "9.0", 6, 0, Decision::DownloadApk, ""},
      {"8.0", "8.9", 6, 0, Decision::Start, ""},
      {"8.0", "8.0", 7, 0, Decision::DownloadZip, "hall/7.0/update.zip"},
      {"8.0", "8.0", 6, 10, Decision::DownloadZip, "hall/6.10/6.0/update.zip"},
      {"8.0", "8.0", 5, 9, Decision::Start, ""},
  };
  for (const Case& c : cases) {
    offer(c.major, c.minor);
    peer->config.at("bin").set("version", c.server);
    bool fetched = false;
    serverConfig().update(nullptr, [&](bool arrived) { fetched = arrived; });
    ASSERT_TRUE(until([&] { return fetched; }));
    const Decision decision = upgradeManager().checkUpdate();
    EXPECT_EQ(decision.kind, c.kind) << c.server << " " << c.major << "." << c.minor;
    EXPECT_TRUE(decision.url.ends_with(c.path)) << decision.url;
  }
}

}  // namespace
