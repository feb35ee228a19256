// A player in the lobby, against the stand-in servers.
#pragma once

#include <ranges>

#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "test/ServerFixture.h"

class HallFixture : public ServerFixture {
 protected:
  void SetUp() override {
    startAgreed();
    logIn();
    hall().replaceScene("HallView");
    ASSERT_TRUE(waitForNode("kelpora")) << "a game of the lobby";
  }

  // All that lies over a game's screen, the newest first.
  static void closeWindows() {
    if (mainController().isHall()) return;  // whose screen is a view itself
    const auto open = director().getRunningScene()->getChildren();
    for (const auto& node : std::views::reverse(open))
      if (auto* view = dynamic_cast<ViewBase*>(node.get()))
        view->removeSelf();
      else if (node->getName() == "Rules" || node->getName() == "Guide")
        node->removeFromParent();
  }
  // What the program says in passing.
  bool waitForTip(const std::string& text) { return waitForNode("Text_text", text, 30); }
};
