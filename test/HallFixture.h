// Fixture with a player in the lobby, connected to the test servers.
#pragma once

#include <ranges>

#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "test/ServerFixture.h"

class HallFixture : public ServerFixture {
 protected:
  void SetUp() override {
    startWithAgreement();
    logIn();
    hall().replaceScene("HallView");
    ASSERT_TRUE(waitForNode("kelpora")) << "The lobby doesn't show the fishing game.";
  }

  // Closes all windows over a game's screen, the newest first.
  static void closeWindows() {
    if (mainController().isHall()) return;  // the lobby's screen is a view itself and has to stay
    const auto children = director().getRunningScene()->getChildren();
    for (const auto& node : std::views::reverse(children))
      if (auto* view = dynamic_cast<ViewBase*>(node.get()))
        view->removeSelf();
      else if (node->getName() == "Rules" || node->getName() == "Guide")
        node->removeFromParent();
  }
  // Waits up to 30 s for a tip with this text.
  bool waitForTip(const std::string& text) { return waitForNode("Text_text", text, 30); }
};
