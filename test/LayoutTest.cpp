/*
 * Checks how layout text becomes a tree of nodes. Each test gives a text to parseLayout() and
 * compares positions, sizes and attributes with numbers worked out from it; some texts refer to
 * layout files written first. Mistakes don't stop the parser: it reports them under the name
 * passed as second argument, and takeErrors() collects the reports. The last test changes the
 * frame to see which nodes move or shrink.
 */
#include "engine/layout/Layout.h"

#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/ui/Widgets.h"
#include "test/SceneFixture.h"

namespace {

using Layouts = SceneFixture;

TEST_F(Layouts, CreateNodes) {
  auto root = parseLayout(R"(
# A window
Panel root 1280x720
  Image Mask fill=#000000a0 touch
  Panel Window 800x500
    Label Title @400,460 "邮\"件\"\n" size=34 color=#ffe9a8 anchor=left
    ListView Mails @400,250 700x300 margin=8 z=-1
      Panel Item 700x80
        Button Get @600,40 160x60 "领取" a.png b.png scale=2,0.5 enabled=false
      Panel Item 700x80
    ScrollView Rules 300x200 inner=300x900
      Label Text
)",
                          "window");
  // The root has no parent to be centred in, so its corner lies at the origin.
  EXPECT_EQ(root->getPosition(), Vec2());
  EXPECT_EQ(root->getAnchorPoint(), Vec2());
  EXPECT_EQ(root->child("Mask").getBoundingBox(), (Rect{0, 0, 1280, 720}))
      << "Without a size, an image must fill its parent.";
  EXPECT_TRUE(root->child("Mask").isTouchEnabled());
  EXPECT_EQ(root->child("Window").getPosition(), Vec2(640, 360))
      << "Without a position, a node must be in the middle.";

  auto& title = root->child<Label>("Window/Title");
  EXPECT_EQ(title.getText(), "邮\"件\"\n");
  EXPECT_EQ(title.getFontSize(), 34);
  EXPECT_EQ(title.getTextColor(), (Color{255, 233, 168}));
  EXPECT_EQ(title.getAnchorPoint(), Vec2(0, 0.5f));

  auto& mails = root->child<ListView>("Window/Mails");
  ASSERT_EQ(mails.count(), 2u);
  EXPECT_EQ(mails.getLocalZOrder(), -1);
  // Both rows are named Item, so the first is fetched by its index.
  auto& button = mails.row(0).child<Button>("Get");
  EXPECT_EQ(button.getText(), "领取");
  EXPECT_EQ(button.getContentSize(), (Size{160, 60}));
  EXPECT_EQ(button.getScaleY(), 0.5f);
  EXPECT_FALSE(button.isEnabled());
  // The middle is that of the inner area, 300x900, not of the visible 300x200.
  EXPECT_EQ(root->child("Window/Rules/Text").getPosition(), Vec2(150, 450));
}

TEST_F(Layouts, MayContainOthers) {
  files().addSearchPath(files().writableFolder());
  // Frame names nodes that stand in for it: children go to the inside node, a text to the caption,
  // a tint to the tinted one. Screen consists only of Frame, so all this must pass through two
  // layouts.
  files().write("Frame.layout",
                R"(Panel root 1280x720 inside=Panel_view caption=Text_title tinted=Image_water
  Panel Panel_mask touch
  Panel Panel_view 400x300
    Label Text_title @middle,top-10 "title"
    Image Image_water color=#ffffff
    Button Button_close @right-20,top+5 40x40)");
  files().write("Screen.layout", "Frame");
  files().write("shop/Cell.layout", "Panel cell 100x50\n  Label Text_name @middle,10 \"\"");
  files().write("Endless.layout", "Panel root\n  Endless again");

  auto root = parseLayout(R"(Screen "邮件" 600x500 @640,300 tint=#102030
  Layout Panel_item shop/Cell 200x80 @10,20 hidden
    Label Text_more)",
                          "mail");
  EXPECT_EQ(root->getName(), "root");
  EXPECT_EQ(root->getBoundingBox(), (Rect{0, 0, 1280, 720}));
  auto& view = root->child("Panel_view");
  // Size and position go to the inside node too. With 600x500 centred at 640,300 the corner is at
  // 640-300=340 and 300-250=50.
  EXPECT_EQ(view.getBoundingBox(), (Rect{340, 50, 600, 500}));
  EXPECT_EQ(view.child<Label>("Text_title").getText(), "邮件");
  // Words such as middle and top use the new size: 600/2=300 and 500-10=490. The 400x300 of the
  // file would give 200,290.
  EXPECT_EQ(view.child("Text_title").getPosition(), Vec2(300, 490));
  EXPECT_EQ(view.child("Image_water").getColor(), (Color{16, 32, 48}));
  EXPECT_EQ(view.child("Button_close").getPosition(), Vec2(580, 505));
  auto& cell = view.child("Panel_item");
  EXPECT_EQ(cell.getPosition(), Vec2(10, 20));
  EXPECT_FALSE(cell.isVisible());
  EXPECT_EQ(cell.child("Text_name").getPosition(), Vec2(100, 10));
  EXPECT_TRUE(cell.findChild("Text_more"));

  parseLayout("Panel root\n  Layout Cell no/Such\n  Endless Deep", "wrong");
  // Endless names itself in its second line, which must be reported instead of nesting without
  // end.
  EXPECT_EQ(takeErrors(),
            "wrong:2: missing layout: no/Such.layout\n"
            "Endless.layout:2: the layout contains itself: Endless.layout\n");
}

TEST_F(Layouts, ReportErrorsAndContinue) {
  auto root = parseLayout(R"(Panel root
  Buton Wrong
    Label Inside
  Label Text size=big colour=#123456 color=red
  Label "no end
   Node Askew
        Node Deep
  Image Here @5 z=1,x
Node Second
  Node Last)",
                          "mail.layout");
  EXPECT_EQ(takeErrors(),
            "mail.layout:2: unknown kind of node: Buton\n"
            "mail.layout:4: not a number: big\n"
            "mail.layout:4: Label has no attribute \"colour\"\n"
            "mail.layout:4: not a colour: red\n"
            "mail.layout:5: a quotation mark is missing\n"
            "mail.layout:6: wrong indentation: two spaces per level, and only one root\n"
            "mail.layout:7: wrong indentation: two spaces per level, and only one root\n"
            "mail.layout:8: a position is written as @x,y, not @5\n"
            "mail.layout:9: wrong indentation: two spaces per level, and only one root\n");
  // These nodes come from lines with mistakes, or stand below one, and must exist all the same.
  for (auto path : {"Wrong/Inside", "Text", "Askew/Deep", "Second", "Last"})
    EXPECT_TRUE(root->findChild(path)) << path;

  EXPECT_FALSE(parseLayout("# nothing", "empty.layout"));
  EXPECT_FALSE(loadLayout("no/Such.csb"));
  EXPECT_EQ(takeErrors(), "empty.layout: the layout is empty\nmissing layout: no/Such.layout\n");
}

TEST_F(Layouts, AdaptToScreen) {
  // With the width fixed at 1280, a 2340x1080 frame shows 1280*1080/2340=590.77 units of height,
  // 129.23 fewer than 720. A node fitted to the top moves by all of that, to 570.77, one fitted to
  // the middle by half, to 635.38, and height scales by 590.77/720=0.8205. At 1280x960 there are
  // 240 units more, hence 940.
  struct {
    Size frame;
    const char* fit;
    float y, scale;
  } const cases[] = {
      {{1920, 1080}, "top", 700, 1},          {{1920, 1080}, "height", 700, 1},
      {{2340, 1080}, "top", 570.77f, 1},      {{2340, 1080}, "middle", 635.38f, 1},
      {{2340, 1080}, "height", 700, 0.8205f}, {{2340, 1080}, "middle,height", 635.38f, 0.8205f},
      {{1280, 960}, "top", 940, 1},           {{2340, 1080}, "", 700, 1},
  };
  for (auto& [frame, fit, y, scale] : cases) {
    director().setFrameSize(frame);
    director().setDesignResolution({1280, 720}, FitPolicy::FixedWidth);
    auto root = parseLayout(
        textf("Panel root 1280x720\n  Node Child @100,700 %s%s", *fit ? "fit=" : "", fit), "fit");
    auto& child = root->child("Child");
    EXPECT_EQ(child.getPositionX(), 100) << fit;
    EXPECT_NEAR(child.getPositionY(), y, 0.01f) << frame.width << fit;
    EXPECT_NEAR(child.getScale(), scale, 0.0001f) << frame.width << fit;
  }
}

}  // namespace
