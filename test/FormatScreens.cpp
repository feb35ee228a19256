// Windows on screens with other proportions than those for which they were designed.
#include "module/hall2/script/Hall.h"
#include "module/public/script/utils/ScreenFit.h"
#include "test/ServerFixture.h"

namespace {

using FormatScreens = ServerFixture;

TEST_F(FormatScreens, WindowsFitOnScreen) {
  startWithAgreement();
  const struct {
    Size frame;
    // On the long screen 1280 * 1125 / 2436 gives a height of about 591, and 591 / 720 a scale of
    // about 0.82, so the window is about 805 wide instead of 980.
    float scale;
    bool isLong;
  } cases[] = {{{1280, 720}, 1, false},
               {{1920, 1080}, 1, false},
               {{2436, 1125}, 1280 * 1125 / 2436.f / 720, true}};
  for (const auto& [frame, scale, isLong] : cases) {
    director().setFrameSize(frame);
    // Has to follow the new frame size and precede the view, which is measured against the
    // resulting design size.
    fitScreen();
    const Size design = director().getDesignSize();
    const Node& view = hall().addView("ServiceView");
    const Rect window = worldBox(view.child("root/Panel_view")),
               mask = worldBox(view.child("root/Panel_mask"));
    EXPECT_NEAR(window.width, 980 * scale, 0.5) << frame.width;
    EXPECT_NEAR(window.center().x, design.width / 2, 0.5);
    EXPECT_GT(window.y, 0);
    EXPECT_LT(window.top(), design.height);
    // Unlike the window, the mask isn't shrunk: it must cover the whole screen.
    EXPECT_NEAR(mask.x, 0, 0.5);
    EXPECT_NEAR(mask.width, design.width, 0.5);
    EXPECT_NEAR(mask.height, design.height, 0.5);
    EXPECT_EQ(IPhoneXMore(), isLong);
    hall().removeView("ServiceView");
  }
}

}  // namespace
