// Opens every screen of the lobby against the stand-in servers' usual answers, presses everything
// that can be pressed, lets time pass and closes it again. A screen is covered by being registered.
#include "engine/core/Scheduler.h"
#include "module/hall2/script/Hall.h"
#include "test/ServerStage.h"

namespace {

void collectTappable(Node& node, std::vector<Node*>& found) {
  if (!node.isVisible()) return;
  if (node.isTouchEnabled()) found.push_back(&node);
  for (const auto& child : node.getChildren()) collectTappable(*child, found);
}

class EveryScreen : public ServerStage {
 protected:
  static constexpr std::string_view kRoot = "hall2.script.views.";

  void SetUp() override { startAgreed(); }

  // Back to a lobby that nobody has touched yet.
  void freshHall() {
    if (!keepAlive().isLogin()) logIn();
    hall().replaceScene("HallView");
    pass(0.5);
  }
  // Opens the screen and presses its nth thing; false when it has no such thing.
  bool press(const std::string& name, size_t nth) {
    freshHall();
    ViewBase& screen = hall().addView(name);
    pass(0.6);
    std::vector<Node*> things;
    collectTappable(screen, things);
    if (nth >= things.size()) return false;
    const std::string pressed = things[nth]->getName();
    tap(*things[nth]);
    pass(0.6);
    EXPECT_EQ(takeErrors(), "") << name << ", " << pressed;
    return true;
  }
};

TEST_F(EveryScreen, OpensAnswersAndCloses) {
  for (const std::string& registered : ViewRegistry::names()) {
    if (!registered.starts_with(kRoot)) continue;
    const std::string name = registered.substr(kRoot.size());
    freshHall();
    const size_t timers = scheduler().count();
    hall().addView(name);
    pass(2);
    EXPECT_EQ(takeErrors(), "") << name;
    hall().removeView(name);
    pass(0.2);
    EXPECT_LE(scheduler().count(), timers) << name << " leaves timers behind";
    for (size_t nth = 0; press(name, nth); ++nth) continue;
  }
}

}  // namespace
