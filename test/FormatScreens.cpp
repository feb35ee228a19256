// Popups on screens of other shapes than the one they were drawn for.
#include "module/public/script/utils/ScreenFit.h"
#include "test/ServerStage.h"

namespace {

using FormatScreens = ServerStage;

TEST_F(FormatScreens, PanelsKeepToTheScreen) {
  const struct {
    Size frame;
    float scale;
    Vec2 centre;
    bool isLong;
  } cases[] = {{{1280, 720}, 1, {7, 7}, false},
               {{1920, 1080}, 1, {640, 360}, false},
               {{2436, 1125}, 591 / 720.f, {640, 295.5f}, true}};
  for (const auto& c : cases) {
    director().setFrameSize(c.frame);
    fitScreen();
    const auto panel = make<Node>();
    panel->setPosition(7, 7);
    fitPanel(*panel);
    EXPECT_NEAR(panel->getScale(), c.scale, 0.001) << c.frame.width;
    EXPECT_NEAR(panel->getPositionX(), c.centre.x, 0.5);
    EXPECT_NEAR(panel->getPositionY(), c.centre.y, 0.5);
    EXPECT_EQ(IPhoneXMore(), c.isLong);
  }
}

}  // namespace
