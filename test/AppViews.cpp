// What all views have in common.
#include "engine/walk/Visible.h"
#include "module/hall2/script/Hall.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/upgrade/script/AppUpgrade.h"
#include "test/ServerFixture.h"

namespace {

// Must equal the name under which the view is registered below.
constexpr const char* kScreen = "Screen";

// A view that uses a button which is missing in its layout.
class Screen : public ViewBase {
 public:
  Screen() : ViewBase("Screen.csb") {}

 protected:
  void onCreate() override {
    // Comes first on purpose: the missing button is only logged, and the lines after it must still
    // run.
    click("Button_lost", [] {});
    setText("Text_name", arguments()["name"]);
    closeBy("Button_close");
    // Replaces what the back key does, so the view stays open and shows that the key arrived.
    setKeyEnable([this] { setText("Text_name", "back"); });
  }
};
// Initialized before main() runs the tests, so that addView() can find the view by its name.
const bool registered =
    ViewRegistry::add("module/test/Screen.cpp", "Screen", [] { return make<Screen>(); });

class AppViews : public ServerFixture {
 protected:
  void SetUp() override {
    startWithAgreement();
    // The layout is written before a view is opened. Tests may overwrite it until then.
    files().write(
        "Screen.layout",
        "Panel root 1280x720\n  Label Text_name \"\"\n  Button Button_close @100,100 90x60");
    runFor(0.1);
  }
  // Opens a new view and takes the one error that it must log. If the view is already open,
  // onCreate() does not run again and the check fails.
  ViewBase& open(AppBase& application, int z = 0) {
    ViewBase& screen = application.addView(kScreen, {{"name", "Ann"}}, nullptr, z);
    EXPECT_EQ(takeErrors(), "\"Screen\" has no such child: Button_lost\n");
    return screen;
  }
};

TEST_F(AppViews, OpenOnlyOnceAndWorkWithoutMissingButton) {
  ViewBase& screen = open(hall());
  // The second call has no arguments. It must return the open view unchanged, which still shows
  // "Ann" below.
  EXPECT_EQ(&hall().addView(kScreen), &screen);
  EXPECT_EQ(&hall().addView("Folder.Screen"), &screen) << "Older tables use this form of the name.";
  EXPECT_EQ(hall().getView(kScreen), &screen);
  // Each round checks the text before it presses the key: "Ann" at first, then "back" after the
  // first and the second press. The handler must therefore work more than once.
  for (const char* text : {"Ann", "back", "back"}) {
    EXPECT_TRUE(showsText(screen, text));
    director().handleKey(Key::Back);
  }
  tap(screen.child("root/Button_close"));
  EXPECT_FALSE(hall().getView(kScreen));
  EXPECT_THROW(hall().addView("NoSuchView"), ProgramError);
}

TEST_F(AppViews, AreDrawnAboveScene) {
  const struct {
    // The lowest order depends on the application: 1 for the upgrade, 2 for the hall. A higher
    // wish is kept, so 1 becomes 2 in the hall, but 999 stays.
    AppBase& application;
    int zOrder, expectedOrder;
  } cases[] = {{appUpgrade(), 0, 1}, {hall(), 0, 2}, {hall(), 1, 2}, {hall(), 999, 999}};
  for (const auto& [application, zOrder, expectedOrder] : cases) {
    ViewBase& screen = open(application, zOrder);
    EXPECT_EQ(screen.getLocalZOrder(), expectedOrder);
    // Otherwise the next open() in the same application would get this view, with its old order.
    screen.removeSelf();
  }
}

TEST_F(AppViews, FillWideScreenAndStayCentred) {
  files().write("Screen.layout", R"(Panel root 1280x720
  Panel Panel_back @640,360 1280x720
    Label Text_name @640,360 ""
  Button Button_close @100,100 90x60)");
  // This frame leads to a design size of 1280x590.8. A background shrunk to that height would be
  // only 1050 wide, with gaps of 115 on both sides, so it has to be stretched.
  director().setFrameSize({2340, 1080});
  mainController().backToHallforOriginal();
  const Node& background = open(hall()).child("root/Panel_back");
  const Rect covered = background.getCascadeBoundingBox();
  EXPECT_NEAR(covered.x, 0, 0.1);
  EXPECT_NEAR(covered.right(), 1280, 0.1);
  // The stretching must not shift the content: 640 is the middle of 1280.
  EXPECT_NEAR(background.child("Text_name").getCascadeBoundingBox().center().x, 640, 0.1);
}

// Tips and questions that are created while the scene changes appear in the new scene.
TEST_F(AppViews, TipsAndQuestionsSurviveSceneChange) {
  // The tip and the question are created right after this call, before a frame has run.
  director().replaceScene(make<Scene>());
  newTip("a tip");
  newDialog("a question", {});
  open(hall());
  // Gives the change of scene time to happen. The texts are then searched in the scene that is
  // running, not in the old one.
  runFor(0.3);
  for (const char* text : {"a tip", "a question", "Ann"})
    EXPECT_TRUE(showsText(*director().getRunningScene(), text)) << text;
}

}  // namespace
