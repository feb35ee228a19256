// Opens every screen of the lobby with the usual replies of the test servers, draws it, presses all
// its controls, lets time pass and closes it. The result has to match
// test/approved/EveryScreen.txt. New screens are tested automatically.
#include "engine/core/Scheduler.h"
#include "module/hall2/script/Hall.h"
#include "peer/Commands.h"
#include "src/SampleArguments.h"
#include "test/Approved.h"
#include "test/ServerFixture.h"

namespace {

std::vector<std::string> screens() {
  std::vector<std::string> all = ViewRegistry::namesInFolder("module/hall2/");
  all.push_back("XieyiView");  // of another layer, but the login screen opens it, too
  return all;
}

class HallScreens : public ServerFixture {
 protected:
  void SetUp() override {
    frameSeconds = 0.1;
    startWithAgreement();
  }

  // Opens the lobby as it is after a login.
  void freshHall() {
    if (!keepAlive().isLogin()) logIn();
    if (!mainController().isHall()) mainController().backToHallforOriginal();
    hall().replaceScene("HallView");
    runFor(0.5);
    hall().removeView("CurrentAwardView");  // may have opened when the screen closed
  }
  // Opens a screen by its row in openers.json, as players do. If it has none, or if the lobby
  // doesn't open it now, opens it by name. Returns null if the screen has closed itself because it
  // has nothing to show.
  ViewBase* open(const std::string& name) {
    static const Value openers = files().readJson("hall2/res/json/openers.json")["openers"];
    const Value arguments = sampleArgumentsOf(name, [this](const std::string& line) {
      EXPECT_EQ(runCommand(*testServers, line), "");
      runFor(0.3);
    });
    for (const auto& [opener, row] : openers.fields())
      if (row["view"] == name) hall().open(opener, arguments);
    runFor(0.6);
    if (auto* opened = hall().getView(name)) return opened;
    hall().addView(name, arguments);
    runFor(0.6);
    return hall().getView(name);
  }
};

class EveryScreen : public HallScreens, public testing::WithParamInterface<std::string> {};

TEST_P(EveryScreen, OpensHandlesButtonsAndCloses) {
  Approved approved(testServers->game);
  freshHall();
  const size_t timers = scheduler().timerCount();
  director().setDrawsEveryFrame(true);
  const ViewBase* const screen = open(GetParam());
  runFor(2);
  director().setDrawsEveryFrame(false);
  if (screen && hall().getView(GetParam()) == screen) approved.recordScreen(*screen);
  EXPECT_EQ(takeErrors(), "");
  hall().removeView(GetParam());
  runFor(0.2);
  EXPECT_LE(scheduler().timerCount(), timers) << "The closed screen has left timers running.";
  ButtonWalker things(
      [&] {
        freshHall();
        open(GetParam());
      },
      [] { return hall().getView(GetParam()); });
  while (things.next()) {
    approved.preparePress();
    if (!things.press()) continue;
    runFor(0.6);
    approved.recordPress(things.name());
    EXPECT_EQ(takeErrors(), "") << things.name();
  }
  approved.compareWithFile("EveryScreen", GetParam());
}

INSTANTIATE_TEST_SUITE_P(Hall, EveryScreen, testing::ValuesIn(screens()),
                         [](const auto& screen) { return screen.param; });

TEST_F(HallScreens, FullPacksFitIntoScreens) {
  testServers->game.setMood("rich");
  for (const std::string& screen : screens()) {
    freshHall();
    open(screen);
    runFor(1);
    EXPECT_EQ(takeErrors(), "") << screen;
  }
}

}  // namespace
