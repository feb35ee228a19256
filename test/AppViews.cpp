// What every screen relies on, whatever it shows.
#include "engine/walk/Visible.h"
#include "module/hall2/script/Hall.h"
#include "module/upgrade/script/AppUpgrade.h"
#include "test/ServerStage.h"

namespace {

constexpr const char* kScreen = "test.Screen";

// One whose layout has lost a button.
class Screen : public ViewBase {
 public:
  Screen() : ViewBase("Screen.csb") {}

 protected:
  void onCreate() override {
    click("Button_lost", [] {});
    setText("Text_name", arguments()["name"]);
    closeBy("Button_close");
    setKeyEnable([this] { setText("Text_name", "first"); },
                 [this] { setText("Text_name", "second"); });
  }
};
const bool registered =
    ViewRegistry::add("module/test/Screen.cpp", "Screen", [] { return make<Screen>(); });

class AppViews : public ServerStage {
 protected:
  void SetUp() override {
    startAgreed();
    files().write(
        "Screen.layout",
        "Panel root 1280x720\n  Label Text_name \"\"\n  Button Button_close @100,100 90x60");
    pass(0.1);
  }
  ViewBase& open(AppBase& application, int z = 0) {
    ViewBase& screen = application.addView(kScreen, {{"name", "Ann"}}, nullptr, z);
    EXPECT_EQ(takeErrors(), "\"test.Screen\" has no such child: Button_lost\n");
    return screen;
  }
};

TEST_F(AppViews, AreThereOnceAndWorkWithoutALostPart) {
  ViewBase& screen = open(hall());
  EXPECT_EQ(&hall().addView(kScreen), &screen);
  EXPECT_EQ(hall().getView(kScreen), &screen);
  for (const char* text : {"Ann", "first", "second", "first"}) {
    EXPECT_TRUE(showsText(screen, text));
    director().keyReleased(Key::Back);
  }
  tap(screen.child("root/Button_close"));
  EXPECT_FALSE(hall().getView(kScreen));
  EXPECT_THROW(hall().addView("NoSuchView"), ProgramError);
}

TEST_F(AppViews, LieAboveTheScene) {
  const struct {
    AppBase& application;
    int given, order;
  } cases[] = {{appUpgrade(), 0, 1}, {hall(), 0, 2}, {hall(), 1, 2}, {hall(), 999, 999}};
  for (const auto& [application, given, order] : cases) {
    ViewBase& screen = open(application, given);
    EXPECT_EQ(screen.getLocalZOrder(), order);
    screen.removeSelf();
  }
}

}  // namespace
