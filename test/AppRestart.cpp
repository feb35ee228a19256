/*
 * Starts, restarts and breaks the whole program within one process, and checks what survives. A
 * restart must drop scenes, listeners, timers, cached pictures and configuration, but keep files,
 * user settings and the state of the App object. The tests therefore set up such state first, call
 * restart(), and run some frames before they look. Other tests check when errors become visible,
 * and that a failed start leaves no app or scene.
 */
#include "engine/core/Errors.h"
#include "engine/core/Scheduler.h"
#include "engine/draw/Picture.h"
#include "engine/file/Files.h"
#include "engine/file/UserDefault.h"
#include "engine/walk/Visible.h"
#include "module/config/config.h"
#include "module/public/script/event/NetEventDispatch.h"
#include "module/public/script/utils/ScreenFit.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/util/Util.h"
#include "test/ServerFixture.h"

namespace {

// A screen that still uses a service while it is removed.
class GoodbyeScene : public Scene {
 public:
  explicit GoodbyeScene(int& exits) : exits_(exits) {}

 private:
  // Counts first, then sends an event. The test compares both counts: if the dispatcher or its
  // listeners went before the scene, goodbyes would be lower than exits.
  void onExit() override {
    ++exits_;
    netEventDispatch().dispatch("goodbye");
  }
  int& exits_;
};

struct AppRestart : ServerFixture {
  AppRestart() {
    startApp();
    step(2);
  }
  static void step(int frames) {
    while (frames-- > 0) director().step(0.1);
  }
};

TEST_F(AppRestart, RestartKeepsOnlyFilesAndSettings) {
  // Counted before the test adds its own timer, so an equal count after the restart shows that
  // this timer is gone.
  const size_t timers = scheduler().timerCount();
  int goodbyes = 0, exits = 0;
  netEventDispatch().addEventListener("goodbye", [&](auto&) { ++goodbyes; });
  scheduler().everyFrame(&vqsdk(), [](double) {});
  userDefault().set("kept", 1);
  files().write("data/kept.json", "{}");
  const std::string id = util().getClientMarkId();
  config().isDeveloperMode = true;
  app->skipsNextUpdateCheck = true;
  // Covers the first scene, so the restart has two scenes to remove.
  director().pushScene(make<GoodbyeScene>(exits));
  step(1);
  ASSERT_EQ(exits, 0);

  app->restart();
  step(3);
  EXPECT_EQ(exits, 1);
  EXPECT_EQ(goodbyes, 1) << "Screens must be removed before the services that they use.";
  // The listener must be gone, so this second event may not raise the count to 2.
  netEventDispatch().dispatch("goodbye");
  EXPECT_EQ(goodbyes, 1);
  EXPECT_EQ(scheduler().timerCount(), timers);
  EXPECT_FALSE(config().isDeveloperMode);
  // The address of the test server must be set again, not just reset with the other configuration.
  EXPECT_EQ(config().configServerAddress, testServers->configServerAddress());
  EXPECT_TRUE(director().getRunningScene()->findChild("UpgradeView"));
  // popScene() throws if there is no scene below the running one.
  EXPECT_THROW(director().popScene(), std::exception) << "A covered scene is still there.";

  // This flag belongs to the App object, which lives on through a restart.
  EXPECT_TRUE(app->skipsNextUpdateCheck);
  EXPECT_EQ(userDefault().getInteger("kept"), 1);
  EXPECT_TRUE(files().exists("data/kept.json"));
  EXPECT_EQ(util().getClientMarkId(), id);
  EXPECT_EQ(id.size(), 14u);
}

TEST_F(AppRestart, ErrorsAreShownIfSwitchedOn) {
  reportError("in the log only");
  EXPECT_FALSE(view("ErrorView"));
  config().isDeveloperMode = true;
  for (const char* message : {"a first one", "and another"}) {
    reportError(message);
    ASSERT_TRUE(view("ErrorView")) << message;
    // Looked up anew for each message, as the view may have been replaced.
    const Node& text = view("ErrorView")->child("root/ScrollView_1").child("Text_1");
    EXPECT_TRUE(showsText(text, message));
  }
  // A tap on the text must not close the view; one outside it, in the corner, must.
  tap(view("ErrorView")->child("root/ScrollView_1"));
  EXPECT_TRUE(view("ErrorView"));
  runFor(0.5);  // otherwise this would be a double tap
  const Vec2 corner{10, 10};
  director().touchDown(0, corner);
  director().touchUp(0, corner);
  EXPECT_FALSE(view("ErrorView"));
  EXPECT_EQ(takeErrors(), "in the log only\na first one\nand another\n");
}

TEST_F(AppRestart, FailedStartLeavesNothingBehind) {
  // Ends the app of the fixture first, so that the checks below concern only the failed start.
  app.reset();
  // An empty layout in the update folder takes precedence over the real one and makes the start
  // fail.
  files().write("upgrade/res/main/LayerMain.layout", "\n");
  EXPECT_ANY_THROW(startApp());
  EXPECT_ANY_THROW(App::current());
  EXPECT_FALSE(director().getRunningScene());
  // Discards the messages of the failed start, whatever they are.
  takeErrors();
  // Reporting an error must still work when there is no app that could show it.
  reportError("in the log only");
  EXPECT_EQ(takeErrors(), "in the log only\n");
}

TEST_F(AppRestart, UpdatedFilesAreUsedAndDesignSizeFitsScreen) {
  EXPECT_EQ(hallVersion().text(), "6.0");
  // The update folder has priority, and the version is read again without a restart.
  files().write("update/module/hall2/version.json", R"({"major": 6, "minor": 3})");
  EXPECT_EQ(hallVersion().text(), "6.3");

  const std::string button = "common/btn_close.png", drawing = "<svg width='10' height='20'/>";
  // Also loads the old picture, so the check after the restart fails if it is still cached.
  EXPECT_NE(pictures().get(button)->size, Size(10, 20));
  files().write("update/module/public/res/common/btn_close.svg", drawing);
  app->restart();
  step(1);
  EXPECT_EQ(pictures().get(button)->size, Size(10, 20));

  // The width stays 1280. A wider screen gets less height, 1280 * 1080 / 2340 = 590.8, but a
  // narrower one such as 4:3 keeps 720.
  const std::pair<Size, Size> screens[] = {{{1920, 1080}, {1280, 720}},
                                           {{2340, 1080}, {1280, 1280 * 1080 / 2340.f}},
                                           {{2048, 1536}, {1280, 720}}};
  for (const auto& [frame, design] : screens) {
    director().setFrameSize(frame);
    fitScreen();
    EXPECT_EQ(director().getDesignSize(), design) << frame.width;
  }
}

}  // namespace
